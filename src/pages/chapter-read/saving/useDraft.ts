import { useUnsaved } from '@/composables/useUnsaved'
import { showConfirm } from '@/shell/dialogs'
import type { ChapterText, HeldText } from '../useChapterText'

interface Draft {
  current: HeldText | null
  setAside: HeldText[]
}

/** Unsaved words stay on the device until they are saved or left behind knowingly. */
export function useDraft(
  chapterId: string,
  { editorText, savedText, pendingIntel, setAside, takeBack }: ChapterText,
) {
  const draftOf = (current: HeldText | null): Draft | null =>
    current || setAside.value.length ? { current, setAside: setAside.value } : null
  const unsaved = useUnsaved<Draft>('chapter_draft', chapterId, () => {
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
      const restores = await showConfirm(
        '本章有上次未保存的内容，是否恢复到编辑器？\n不恢复的话，仍可在“历史”中找到。',
        { confirmText: '恢复', closesBeside: false },
      )
      if (restores) takeBack(draft.current)
    }
    unsaved.start()
  }

  /** The author leaves the text in the editor behind; what it had replaced is not theirs to lose by that. */
  const dropCurrent = () => unsaved.stop(draftOf(null))

  return { offer, dropCurrent, drop: () => unsaved.stop() }
}
