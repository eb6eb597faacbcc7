import { useDebounceFn } from '@vueuse/core'
import { watch } from 'vue'
import { onHide } from '@/platform/page-hooks'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { showConfirm } from '@/shell/dialogs'
import { readUser } from '@/shell/session'
import type { ChapterText, HeldText } from '../useChapterText'

interface Draft {
  current: HeldText | null
  setAside: HeldText[]
}

/**
 * Keeps unsaved words on the device: the phone may close the app, and a purchase or a new login the page. They belong to
 * whoever opened the chapter, also when somebody else has signed in since.
 */
export function useDraft(
  chapterId: string,
  { editorText, savedText, pendingIntel, setAside, takeBack }: ChapterText,
) {
  const key = `chapter_draft:${readUser()?.id ?? ''}:${chapterId}`
  let isWriting = false
  /** The draft is this page's: another window may keep one of its own for the same chapter. */
  let isKept = false

  function write(draft: Draft) {
    try {
      const isNeeded = draft.current !== null || draft.setAside.length > 0
      if (isNeeded) setStorage(key, draft)
      else if (isKept) removeStorage(key)
      isKept = isNeeded
    } catch {
      // A device without room has no draft; the editor itself is not touched.
    }
  }

  function keep() {
    if (!isWriting) return
    const text = editorText.value
    const isLost = text !== savedText.value && text.trim() !== ''
    write({
      current: isLost ? { text, intel: pendingIntel.value } : null,
      setAside: setAside.value,
    })
  }
  watch([editorText, savedText, setAside], useDebounceFn(keep, 1000))
  onHide(keep)

  /** Once the stored text is here: brings back what was never saved. */
  async function offer() {
    const draft = getStorage<Draft>(key)
    isKept = draft !== ''
    if (draft) setAside.value = draft.setAside
    if (draft && draft.current && draft.current.text !== savedText.value) {
      setAside.value = [draft.current, ...setAside.value]
      const restores = await showConfirm(
        '本章有上次未保存的内容，是否恢复到编辑器？\n不恢复的话，仍可在“历史”中找到。',
        { confirmText: '恢复', closesBeside: false },
      )
      if (restores) takeBack(draft.current)
    }
    isWriting = true
  }

  /** The author leaves the text in the editor behind; what it had replaced is not theirs to lose by that. */
  function dropCurrent() {
    isWriting = false
    write({ current: null, setAside: setAside.value })
  }

  function drop() {
    isWriting = false
    removeStorage(key)
  }

  return { offer, dropCurrent, drop }
}
