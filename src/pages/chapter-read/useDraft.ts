import { useDebounceFn } from '@vueuse/core'
import { watch } from 'vue'
import { onHide } from '@/platform/page-hooks'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { showConfirm } from '@/shell/dialogs'
import type { ChapterText } from './useChapterText'

/** Keeps unsaved words on the device, for the day the phone closes the app. Saving or leaving on purpose ends them. */
export function useDraft(
  chapterId: string,
  { text, savedText, running, isUnsaved, editorOpen }: ChapterText,
) {
  const key = `chapter_draft:${chapterId}`
  let left = false

  function keep() {
    // A run empties the editor: what stood there before it is kept until the run has an outcome.
    if (left || running.value) return
    try {
      if (isUnsaved.value && text.value.trim()) setStorage(key, text.value)
      else removeStorage(key)
    } catch {
      // A device without room has no draft; the editor itself is not touched.
    }
  }
  const keepSoon = useDebounceFn(keep, 1000)

  async function offer() {
    const draft = getStorage<string>(key)
    if (draft && draft !== savedText.value) {
      const restores = await showConfirm('本章有上次未保存的内容，是否恢复到编辑器？', {
        confirmText: '恢复',
      })
      if (restores) {
        text.value = draft
        editorOpen.value = true
      }
    }
    watch([text, savedText, running], keepSoon)
  }
  onHide(keep)

  function drop() {
    left = true
    removeStorage(key)
  }

  return { offer, keep, drop }
}
