import { effectScope, watch } from 'vue'
import { useStillWanted } from '@/composables/useStillWanted'
import { fillMissingFields, useUnsavedBackup } from '@/composables/useUnsavedBackup'
import { showToast } from '@/platform/dialogs'
import { showConfirm } from '@/shell/dialogs'
import { makeRoom } from './make-room'
import { toEditorText } from './to-editor-text'
import type { EditorText, TextWithIntel } from './useEditorText'

export interface Draft<Intel> {
  current: TextWithIntel<Intel> | null
  setAside: TextWithIntel<Intel>[]
  /** The service was writing a text, and has gone on without this page. */
  wasWriting: boolean
  /** `current` is no more than the stored text, and stays for what a sync has found in it. */
  wasStored?: boolean
}

const writtenNote = '离开时正在生成的正文，写完后可在“历史”中找到。'

/**
 * Unsaved words stay on the device until they are saved or left behind knowingly. `kind` and `id` name the text;
 * `question` offers what was found of it.
 */
export function useDraft<Intel>(
  kind: string,
  id: string,
  {
    editorText,
    savedText,
    syncedIntel,
    replacedTexts,
    activity,
    current,
    keepAside,
    restoreText,
  }: EditorText<Intel>,
  question: string,
) {
  const isWanted = useStillWanted()
  const isStored = () => editorText.value === savedText.value
  const draftOf = (held: TextWithIntel<Intel> | null): Draft<Intel> | null => {
    const wasWriting = activity.value === 'writing'
    return held || replacedTexts.value.length || wasWriting
      ? { current: held, setAside: replacedTexts.value, wasWriting, wasStored: isStored() }
      : null
  }
  const unsaved = useUnsavedBackup<Draft<Intel>>(kind, id, () => {
    const held = current()
    const isLost = !isStored() || held.synced !== null
    return draftOf(isLost && held.text.trim() !== '' ? held : null)
  })
  // A save may go well after its page has closed. What a later one has kept stays.
  effectScope(true).run(() =>
    watch([savedText, syncedIntel], () => void (unsaved.isChangedElsewhere() || unsaved.store())),
  )

  /** Once the stored text is here: brings back what was never saved. */
  async function offer() {
    if (!isWanted()) return
    makeRoom(kind, id)
    const empty: Draft<Intel> = { current: null, setAside: [], wasWriting: false }
    const draft = fillMissingFields(empty, unsaved.read())
    // The stored text may have been taken out of the editor meanwhile, or still stand there.
    const replaced = draft.setAside.filter(({ text }) => text !== editorText.value)
    keepAside([...replacedTexts.value, ...replaced])
    const isHere = (held: TextWithIntel<Intel> | null) =>
      held?.synced && toEditorText(held.text) === editorText.value
    syncedIntel.value = [draft.current, ...draft.setAside].find(isHere)?.synced ?? null
    // A save may have gone well after its page had closed.
    const isSaved = (text: string) => [text, toEditorText(text)].includes(savedText.value)
    if (draft.current && !isSaved(draft.current.text)) {
      const text = draft.wasWriting ? `${question}\n${writtenNote}` : question
      const comesBack =
        !draft.wasStored &&
        (await showConfirm(text, { confirmText: '恢复', closesOnOutsideTap: false, isWanted }))
      if (comesBack) restoreText(draft.current)
      else keepAside([draft.current, ...replacedTexts.value])
    } else if (draft.wasWriting) showToast(writtenNote)
    unsaved.start()
  }

  /** The author leaves the text in the editor behind; what it had replaced is not theirs to lose by that. */
  const dropCurrent = () => unsaved.stop(draftOf(null))

  return { offer, dropCurrent, drop: () => unsaved.stop() }
}
