import { effectScope, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import type { IsWanted } from '@/api/quote'
import { onHide } from '@/platform/page-hooks'
import { useStillWanted } from './useStillWanted'
import { createUnsavedBackup, unsavedBackupKey } from './useUnsavedBackup'

interface Wizard<Draft> {
  /** True once the user has finished the wizard or given it up. */
  isOver: Readonly<Ref<boolean>>
  /** The data to store on the device; null if there is nothing to lose. */
  unsavedDraft: Readonly<Ref<Draft | null>>
  /** Called each time a page opens the wizard. */
  open(isPageOpen: IsWanted): void
  /**
   * Called before `open` if the wizard's draft on the device was changed in another browser tab. `draft` is null if
   * it was deleted there.
   */
  onChangedElsewhere?(draft: Draft | null): void
}

interface RunningWizard {
  wizard: Wizard<unknown>
  store: () => void
  syncWithDevice: () => void
}

/**
 * All wizards that were opened since the app was started. A wizard goes on after its page has closed, because a paid
 * result may still arrive.
 */
const wizards = new Map<string, RunningWizard>()

/**
 * Opens the wizard that the user has left unfinished, or creates a new one. After a restart of the app the new one gets
 * the draft that is stored on the device.
 */
export function usePersistentWizard<Draft, W extends Wizard<Draft>>(
  kind: string,
  id: string,
  create: (draft: Partial<Draft> | null) => W,
) {
  const wizard = shallowRef<W>()
  /** Changes whenever `wizard` is replaced by another wizard. Use it as the `key` of the wizard's component. */
  const wizardKey = ref(0)
  const isPageOpen = useStillWanted()
  let store = () => {}
  onHide(() => store())
  // `onHide` is not called when a drawer closes, so the draft is stored here as well.
  onScopeDispose(() => store())

  function createWizard(isFirst: boolean) {
    const created = shallowRef<W>()
    const backup = createUnsavedBackup<Draft>(kind, id, () => created.value?.unsavedDraft.value ?? null)
    const draft = backup.read()
    const wizard = (created.value = create(isFirst ? draft : null))
    backup.start()
    watch(wizard.isOver, (isOver) => isOver && backup.discard(), { flush: 'sync' })
    function syncWithDevice() {
      if (backup.isChangedElsewhere()) wizard.onChangedElsewhere?.(backup.read())
    }
    return { wizard, store: backup.store, syncWithDevice }
  }

  function findOrCreate() {
    const key = unsavedBackupKey(kind, id)
    const existing = wizards.get(key)
    if (existing && !existing.wizard.isOver.value) {
      existing.syncWithDevice()
      return existing
    }
    // Only the first wizard after a restart of the app gets the draft that is stored on the device. If the user has
    // already finished a wizard or given it up, the next one starts empty.
    const created = effectScope(true).run(() => createWizard(!existing))!
    wizards.set(key, created)
    return created
  }

  function open() {
    const running = findOrCreate()
    const opened = running.wizard as W
    store = running.store
    if (opened !== wizard.value) wizardKey.value++
    wizard.value = opened
    opened.open(isPageOpen)
  }

  return { wizard, wizardKey, open }
}
