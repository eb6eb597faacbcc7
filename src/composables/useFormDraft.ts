import { showConfirm } from '@/shell/dialogs'
import { useStillWanted } from './useStillWanted'
import { useUnsaved } from './useUnsaved'

interface Form<Changes> {
  /** What its author has changed, or null when all of it is saved. */
  changes: () => Changes | null
  /** These changes would change the form. */
  isNews: (found: Changes) => boolean
  put: (found: Changes) => void
}

/** The unsaved words of a form stay on the device until they are saved or left behind knowingly. */
export function useFormDraft<Changes>(kind: string, id: string, { changes, isNews, put }: Form<Changes>) {
  /** What was not taken back stays as well, until something new is written. */
  let found: Changes | null = null
  const unsaved = useUnsaved<Changes>(kind, id, () => changes() ?? found)
  const isWanted = useStillWanted()

  /** Once what is stored has come. */
  async function offer() {
    if (!isWanted()) return
    const kept = unsaved.read()
    found = kept && isNews(kept) ? kept : null
    const question = '有上次未保存的内容，是否恢复到编辑器？'
    if (found && (await showConfirm(question, { confirmText: '恢复', closesBeside: false, isWanted }))) {
      put(found)
      found = null
    }
    unsaved.start()
  }

  return { offer, keep: unsaved.keep, drop: () => unsaved.stop() }
}
