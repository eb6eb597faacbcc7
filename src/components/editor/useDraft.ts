import { effectScope, watch } from 'vue'
import { useStillWanted } from '@/composables/useStillWanted'
import { fillMissingFields, useUnsavedBackup } from '@/composables/useUnsavedBackup'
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
  { editorText, savedText, syncedIntel, setAside, activity, current, keepAside, takeBack }: EditorText<Intel>,
  question: string,
) {
  const isWanted = useStillWanted()
  const isStored = () => editorText.value === savedText.value
  const draftOf = (held: HeldText<Intel> | null): Draft<Intel> | null => {
    const wasWriting = activity.value === 'writing'
    return held || setAside.value.length || wasWriting
      ? { current: held, setAside: setAside.value, wasWriting, wasStored: isStored() }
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
    keepAside([...setAside.value, ...replaced])
    const isHere = (held: HeldText<Intel> | null) =>
      held?.synced && readStoredText(held.text) === editorText.value
    syncedIntel.value = [draft.current, ...draft.setAside].find(isHere)?.synced ?? null
    // A save may have gone well after its page had closed.
    const isSaved = (text: string) => [text, readStoredText(text)].includes(savedText.value)
    if (draft.current && !isSaved(draft.current.text)) {
      const text = draft.wasWriting ? `${question}\n${writtenNote}` : question
      const comesBack =
        !draft.wasStored &&
        (await showConfirm(text, { confirmText: '恢复', closesOnOutsideTap: false, isWanted }))
      if (comesBack) takeBack(draft.current)
      else keepAside([draft.current, ...setAside.value])
    } else if (draft.wasWriting) showToast(writtenNote)
    unsaved.start()
  }

  /** The author leaves the text in the editor behind; what it had replaced is not theirs to lose by that. */
  const dropCurrent = () => unsaved.stop(draftOf(null))

  return { offer, dropCurrent, drop: () => unsaved.stop() }
}
