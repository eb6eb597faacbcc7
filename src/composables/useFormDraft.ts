import { showConfirm } from '@/shell/dialogs'
import { useStillWanted } from './useStillWanted'
import { useUnsavedBackup } from './useUnsavedBackup'

interface Form<Changes> {
  /** Returns null if everything is saved. */
  unsavedChanges: () => Changes | null
  /** Whether stored changes differ from what the form shows now. */
  isDifferent: (stored: Changes) => boolean
  restore: (stored: Changes) => void
}

/**
 * Stores the unsaved changes of a form on the device until they are saved or discarded, and offers to restore them when
 * the form opens again.
 */
export function useFormDraft<Changes>(
  kind: string,
  id: string,
  { unsavedChanges, isDifferent, restore }: Form<Changes>,
) {
  /** Changes that the user did not restore. They stay on the device until the form is changed again. */
  let declinedChanges: Changes | null = null
  const backup = useUnsavedBackup<Changes>(kind, id, () => unsavedChanges() ?? declinedChanges)
  const isWanted = useStillWanted()

  /** Call this when the form has loaded. */
  async function offerRestore() {
    if (!isWanted()) return
    const stored = backup.read()
    declinedChanges = stored && isDifferent(stored) ? stored : null
    const question = '有上次未保存的内容，是否恢复到编辑器？'
    if (
      declinedChanges &&
      (await showConfirm(question, { confirmText: '恢复', closesOnOutsideTap: false, isWanted }))
    ) {
      restore(declinedChanges)
      declinedChanges = null
    }
    backup.start()
  }

  return { offerRestore, store: backup.store, discard: () => backup.discard() }
}
