import { completed, useUnsaved } from '@/composables/useUnsaved'
import { showToast } from '@/platform/dialogs'
import { showConfirm } from '@/shell/dialogs'
import { makeRoom } from './make-room'
import { readStoredText } from './read-stored-text'
import type { EditorText, HeldText } from './useEditorText'

export interface Draft<Intel> {
  current: HeldText<Intel> | null
  setAside: HeldText<Intel>[]
  /** The service was writing a text, and has gone on without this page. */
  wasWriting: boolean
}

const writtenNote = '离开时正在生成的正文，写完后可在“历史”中找到。'

/**
 * Unsaved words stay on the device until they are saved or left behind knowingly. `kind` and `id` name the text;
 * `question` offers what was found of it.
 */
export function useDraft<Intel>(
  kind: string,
  id: string,
  { editorText, savedText, syncedIntel, setAside, activity, current, keepAside, takeBack }: EditorText<Intel>,
  question: string,
) {
  const draftOf = (held: HeldText<Intel> | null): Draft<Intel> | null => {
    const wasWriting = activity.value === 'writing'
    return held || setAside.value.length || wasWriting
      ? { current: held, setAside: setAside.value, wasWriting }
      : null
  }
  const unsaved = useUnsaved<Draft<Intel>>(kind, id, () => {
    const text = editorText.value
    const isLost = text !== savedText.value || syncedIntel.value !== null
    return draftOf(isLost && text.trim() !== '' ? current() : null)
  })

  /** Once the stored text is here: brings back what was never saved. */
  async function offer() {
    makeRoom(kind, id)
    const empty: Draft<Intel> = { current: null, setAside: [], wasWriting: false }
    const draft = completed(empty, unsaved.read())
    // The stored text may have been taken out of the editor meanwhile, or still stand there.
    const replaced = draft.setAside.filter(({ text }) => text !== editorText.value)
    keepAside([...setAside.value, ...replaced])
    const isHere = (held: HeldText<Intel> | null) =>
      held?.synced && readStoredText(held.text) === editorText.value
    syncedIntel.value = [draft.current, ...draft.setAside].find(isHere)?.synced ?? null
    // A save may have gone well after its page had closed.
    const isSaved = (text: string) => [text, readStoredText(text)].includes(savedText.value)
    if (draft.current && !isSaved(draft.current.text)) {
      const text = draft.wasWriting ? `${question}\n${writtenNote}` : question
      if (await showConfirm(text, { confirmText: '恢复', closesBeside: false })) takeBack(draft.current)
      else keepAside([draft.current, ...setAside.value])
    } else if (draft.wasWriting) showToast(writtenNote)
    unsaved.start()
  }

  /** The author leaves the text in the editor behind; what it had replaced is not theirs to lose by that. */
  const dropCurrent = () => unsaved.stop(draftOf(null))

  /** Now, also once its page has closed; not over what a later one has kept. */
  const keep = () => void (unsaved.isOvertaken() || unsaved.keep())

  return { offer, keep, dropCurrent, drop: () => unsaved.stop() }
}
