import { effectScope, ref, shallowRef, watch } from 'vue'
import { useStillWanted } from '@/composables/useStillWanted'
import { useUnsaved } from '@/composables/useUnsaved'
import { readUser } from '@/shell/session'
import type { OutlinePlan } from './plan'
import { useOutlineWizard, type OutlineWizard } from './useOutlineWizard'

/** Of this run of the app, by user and novel. */
const wizards = new Map<string, OutlineWizard>()

/**
 * The one that was left, or a new one. That begins with what the device has kept, unless this is known to be of a plan
 * that was given up or saved.
 */
function wizardOf(novelId: string, draft: Partial<OutlinePlan> | null): OutlineWizard {
  const key = `${readUser()?.id ?? ''}:${novelId}`
  const former = wizards.get(key)
  if (former && !former.isOver.value) return former
  const wizard = effectScope(true).run(() => useOutlineWizard(novelId, former ? null : draft))!
  wizards.set(key, wizard)
  return wizard
}

/** Where a novel gets a new outline. */
export function useOutlineDrawer(novelId: string) {
  const wizard = shallowRef<OutlineWizard>()
  /** Changes with the wizard, for what is drawn of it. */
  const opening = ref(0)
  const isPageOpen = useStillWanted()
  const unsaved = useUnsaved('outline', novelId, () => wizard.value?.unsaved.value ?? null)
  watch(
    () => wizard.value?.isOver.value,
    (isOver) => isOver && unsaved.stop(),
  )

  function open() {
    const opened = wizardOf(novelId, unsaved.read())
    unsaved.start()
    if (opened !== wizard.value) opening.value++
    wizard.value = opened
    opened.open(isPageOpen)
  }

  return { wizard, opening, open }
}
