import { effectScope, ref, shallowRef, watch, type Ref } from 'vue'
import type { StillWanted } from '@/api/quote'
import { useStillWanted } from '@/composables/useStillWanted'
import { useUnsaved } from '@/composables/useUnsaved'
import { readUser } from '@/shell/session'

interface Wizard<Draft> {
  /** Given up, or done. */
  isOver: Readonly<Ref<boolean>>
  /** What exists nowhere else. */
  unsaved: Readonly<Ref<Draft | null>>
  open(isPageOpen: StillWanted): void
}

/** Of this run of the app, by kind, user and novel. */
const wizards = new Map<string, Wizard<unknown>>()

/**
 * Where a wizard of the workspace opens: the one that was left, or a new one. That begins with what the device has kept,
 * unless this is known to be of a plan that was given up or finished.
 */
export function useWizardDrawer<Draft, W extends Wizard<Draft>>(
  kind: string,
  novelId: string,
  create: (draft: Partial<Draft> | null) => W,
) {
  const wizard = shallowRef<W>()
  /** Changes with the wizard, for what is drawn of it. */
  const opening = ref(0)
  const isPageOpen = useStillWanted()
  const unsaved = useUnsaved<Draft>(kind, novelId, () => wizard.value?.unsaved.value ?? null)
  watch(
    () => wizard.value?.isOver.value,
    (isOver) => isOver && unsaved.stop(),
  )

  function find(draft: Draft | null): W {
    const key = `${kind}:${readUser()?.id ?? ''}:${novelId}`
    const former = wizards.get(key) as W | undefined
    if (former && !former.isOver.value) return former
    const created = effectScope(true).run(() => create(former ? null : draft))!
    wizards.set(key, created)
    return created
  }

  function open() {
    const opened = find(unsaved.read())
    unsaved.start()
    if (opened !== wizard.value) opening.value++
    wizard.value = opened
    opened.open(isPageOpen)
  }

  return { wizard, opening, open }
}
