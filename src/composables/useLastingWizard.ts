import { effectScope, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import type { StillWanted } from '@/api/quote'
import { onHide } from '@/platform/page-hooks'
import { useStillWanted } from './useStillWanted'
import { keepUnsaved, unsavedKey } from './useUnsaved'

interface Wizard<Draft> {
  /** Given up, or done. */
  isOver: Readonly<Ref<boolean>>
  /** What exists nowhere else. */
  unsaved: Readonly<Ref<Draft | null>>
  open(isPageOpen: StillWanted): void
  /** Another window has changed what the device keeps, or removed it. */
  takeOver?(draft: Draft | null): void
}

/** Of this run of the app, by kind, user and subject. What a wizard waits for may come after its page has closed. */
const wizards = new Map<string, { wizard: Wizard<unknown>; keep: () => void; catchUp: () => void }>()

/**
 * Where a wizard opens: the one that was left, or a new one. That begins with what the device has kept,
 * unless this is known to be of a plan that was given up or finished.
 */
export function useLastingWizard<Draft, W extends Wizard<Draft>>(
  kind: string,
  id: string,
  create: (draft: Partial<Draft> | null) => W,
) {
  const wizard = shallowRef<W>()
  /** Changes with the wizard, for what is drawn of it. */
  const opening = ref(0)
  const isPageOpen = useStillWanted()
  let keep = () => {}
  onHide(() => keep())
  // A drawer hears nothing of its page any more once it has closed.
  onScopeDispose(() => keep())

  function begin(isFirst: boolean) {
    const begun = shallowRef<W>()
    const unsaved = keepUnsaved<Draft>(kind, id, () => begun.value?.unsaved.value ?? null)
    const draft = unsaved.read()
    const wizard = (begun.value = create(isFirst ? draft : null))
    unsaved.start()
    watch(wizard.isOver, (isOver) => isOver && unsaved.stop(), { flush: 'sync' })
    const catchUp = () => void (unsaved.isOvertaken() && wizard.takeOver?.(unsaved.read()))
    return { wizard, keep: unsaved.keep, catchUp }
  }

  function find() {
    const key = unsavedKey(kind, id)
    const former = wizards.get(key)
    if (former && !former.wizard.isOver.value) {
      former.catchUp()
      return former
    }
    const begun = effectScope(true).run(() => begin(!former))!
    wizards.set(key, begun)
    return begun
  }

  function open() {
    const found = find()
    const opened = found.wizard as W
    keep = found.keep
    if (opened !== wizard.value) opening.value++
    wizard.value = opened
    opened.open(isPageOpen)
  }

  return { wizard, opening, open }
}
