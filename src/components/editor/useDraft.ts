import { useUnsaved } from '@/composables/useUnsaved'
import { showConfirm } from '@/shell/dialogs'
import type { EditorText, HeldText } from './useEditorText'

interface Draft<Intel> {
  current: HeldText<Intel> | null
  setAside: HeldText<Intel>[]
}

/**
 * Unsaved words stay on the device until they are saved or left behind knowingly. `kind` and `id` name the text;
 * `question` offers what was found of it.
 */
export function useDraft<Intel>(
  kind: string,
  id: string,
  { editorText, savedText, pendingIntel, setAside, takeBack }: EditorText<Intel>,
  question: string,
) {
  const draftOf = (current: HeldText<Intel> | null): Draft<Intel> | null =>
    current || setAside.value.length ? { current, setAside: setAside.value } : null
  const unsaved = useUnsaved<Draft<Intel>>(kind, id, () => {
    const text = editorText.value
    const isLost = text !== savedText.value && text.trim() !== ''
    return draftOf(isLost ? { text, intel: pendingIntel.value } : null)
  })

  /** Once the stored text is here: brings back what was never saved. */
  async function offer() {
    const draft = unsaved.read()
    if (draft) setAside.value = draft.setAside
    if (draft?.current && draft.current.text !== savedText.value) {
      setAside.value = [draft.current, ...setAside.value]
      if (await showConfirm(question, { confirmText: '恢复', closesBeside: false })) takeBack(draft.current)
    }
    unsaved.start()
  }

  /** The author leaves the text in the editor behind; what it had replaced is not theirs to lose by that. */
  const dropCurrent = () => unsaved.stop(draftOf(null))

  return { offer, dropCurrent, drop: () => unsaved.stop() }
}
