import { effectScope, watch } from 'vue'
import { useStillWanted } from '@/composables/useStillWanted'
import { fillMissingFields, useUnsavedBackup } from '@/composables/useUnsavedBackup'
import { showToast } from '@/platform/dialogs'
import { showConfirm } from '@/shell/dialogs'
import { pruneReplacedTexts } from './prune-replaced-texts'
import { normalizeChapterText } from './normalize-chapter-text'
import type { EditorText, TextWithIntel } from './useEditorText'

export interface Draft<Intel> {
  /** The text in the editor, with the story details that AI has found in it. Null if nothing of this is unsaved. */
  current: TextWithIntel<Intel> | null
  /** Older texts that the editor no longer shows, because a generated or restored text has replaced them. */
  setAside: TextWithIntel<Intel>[]
  /**
   * Whether AI was still writing when the page was closed. The service finishes the text and adds it to the history.
   */
  wasWriting: boolean
  /**
   * True if the service has already saved the text. `current` is then only stored because AI has found story details
   * that are not saved yet, so the user is not asked whether to restore the text.
   */
  wasStored?: boolean
}

const lockedQuestion = '本章已锁定，上次未保存的内容不能再保存。是否恢复到编辑器，以便复制？'
const unfinishedTextNote = '离开时正在生成的正文，写完后可在“历史”中找到。'
const typedTextNote = '生成前未保存的正文也在其中。'

/**
 * Stores the unsaved text of an editor on the device until the user saves or discards it, and offers to restore it
 * when the page opens again. `kind` and `id` identify the text; `question` is shown with the offer. A text is locked if
 * it can only be read and copied.
 */
export function useDraft<Intel>(
  kind: string,
  id: string,
  {
    editorText,
    savedText,
    syncedIntel,
    replacedTexts,
    aiActivity,
    currentText,
    setReplacedTexts,
    restoreText,
  }: EditorText<Intel>,
  question: string,
  isLocked = () => false,
) {
  const isWanted = useStillWanted()
  const isTextSaved = () => editorText.value === savedText.value
  const draftOf = (unsavedText: TextWithIntel<Intel> | null): Draft<Intel> | null => {
    const wasWriting = aiActivity.value === 'writing'
    return unsavedText || replacedTexts.value.length || wasWriting
      ? { current: unsavedText, setAside: replacedTexts.value, wasWriting, wasStored: isTextSaved() }
      : null
  }
  const backup = useUnsavedBackup<Draft<Intel>>(kind, id, () => {
    const editorContent = currentText()
    const needsBackup = !isTextSaved() || editorContent.synced !== null
    return draftOf(needsBackup && editorContent.text.trim() !== '' ? editorContent : null)
  })
  // Updates the backup on the device when the service has saved the text. The user may have left the page by then, so
  // the watcher keeps running. If another page has changed the backup meanwhile, it is not overwritten.
  effectScope(true).run(() =>
    watch([savedText, syncedIntel], () => void (backup.isChangedElsewhere() || backup.store())),
  )

  /**
   * Call this when the text has loaded from the service. If a newer, unsaved text is stored on the device, asks the
   * user whether to restore it. Also loads the older texts that were replaced in the editor, so that the user can
   * bring them back.
   */
  async function offerRestore() {
    if (!isWanted()) return
    pruneReplacedTexts(kind, id)
    const emptyDraft: Draft<Intel> = { current: null, setAside: [], wasWriting: false }
    const draft = fillMissingFields(emptyDraft, backup.read())
    // `setAside` contains older texts that the user can bring back. Leave out the text that the editor already shows.
    const otherTexts = draft.setAside.filter(({ text }) => text !== editorText.value)
    setReplacedTexts([...replacedTexts.value, ...otherTexts])
    const isInEditor = (held: TextWithIntel<Intel> | null) =>
      held?.synced && normalizeChapterText(held.text) === editorText.value
    syncedIntel.value = [draft.current, ...draft.setAside].find(isInEditor)?.synced ?? null
    // The page may have been closed while the text was being saved. If the service has saved it, there is nothing to
    // restore.
    const isSaved = (text: string) => [text, normalizeChapterText(text)].includes(savedText.value)
    // A locked text can only be copied. That is pointless if the user has just added a line break at the end.
    const isWorthOffering = (text: string) => !isLocked() || text.trim() !== savedText.value.trim()
    const isUnfinished = draft.wasWriting && !isLocked()
    if (draft.current && !isSaved(draft.current.text)) {
      // Do not offer the first sentences of a text that AI was still writing: the user wants the finished text, or the
      // one before it. Both are in the history.
      const isRestored =
        !draft.wasStored &&
        !isUnfinished &&
        isWorthOffering(draft.current.text) &&
        (await showConfirm(isLocked() ? lockedQuestion : question, {
          confirmText: '恢复',
          closesOnOutsideTap: false,
          isWanted,
        }))
      if (isRestored) restoreText(draft.current)
      // The history is hidden while a text is locked, so the user could not find the unsaved text there. The backup is
      // kept for the next visit. It may also contain story details that the user has paid AI to find.
      else if (isLocked()) return
      else setReplacedTexts([draft.current, ...replacedTexts.value])
    }
    if (isUnfinished) {
      // The editor shows the saved text again, so the author might think that what they have typed since is lost.
      const hasTypedText = draft.setAside.some(({ text }) => !isSaved(text))
      showToast(unfinishedTextNote + (hasTypedText ? typedTextNote : ''))
    }
    backup.start()
  }

  /**
   * Call this when the user leaves without saving. Discards the text in the editor. Older texts that were replaced by
   * a generated or restored text are kept, so that the user can still restore them.
   */
  const dropCurrent = () => backup.discard(draftOf(null))

  return {
    offerRestore,
    hasBackup: () => backup.read() !== null,
    dropCurrent,
    dropAll: () => backup.discard(),
  }
}
