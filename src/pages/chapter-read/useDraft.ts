import { useDebounceFn } from '@vueuse/core'
import { watch } from 'vue'
import { onHide } from '@/platform/page-hooks'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { showConfirm } from '@/shell/dialogs'
import type { ChapterText } from './useChapterText'

interface Draft {
  text: string
  setAside: string
}

/** Keeps unsaved words on the device: the phone may close the app, and a purchase or a new login the page. */
export function useDraft(chapterId: string, { text, savedText, setAside, replace }: ChapterText) {
  const key = `chapter_draft:${chapterId}`
  let isWriting = false

  function keep() {
    if (!isWriting) return
    const draft: Draft = {
      text: text.value === savedText.value ? '' : text.value,
      setAside: setAside.value?.text ?? '',
    }
    try {
      if (draft.text.trim() || draft.setAside) setStorage(key, draft)
      else removeStorage(key)
    } catch {
      // A device without room has no draft; the editor itself is not touched.
    }
  }
  watch([text, savedText, setAside], useDebounceFn(keep, 1000))
  onHide(keep)

  /** Once the stored text is here: brings back what was never saved. */
  async function offer() {
    const draft = getStorage<Draft>(key)
    if (draft && draft.setAside) setAside.value = { text: draft.setAside, intel: null }
    if (draft && draft.text && draft.text !== savedText.value) {
      const held = { text: draft.text, intel: null }
      const restores = await showConfirm(
        '本章有上次未保存的内容，是否恢复到编辑器？\n不恢复的话，仍可在“历史”中找到。',
        { confirmText: '恢复' },
      )
      if (restores) replace(held)
      else setAside.value = held
    }
    isWriting = true
  }

  function drop() {
    isWriting = false
    removeStorage(key)
  }

  return { offer, drop }
}
