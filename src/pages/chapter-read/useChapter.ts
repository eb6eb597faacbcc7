import { ref } from 'vue'
import { api } from '@/api'
import type { NovelChapter } from '@/api/records/novel'
import { accepted } from '@/api/replies'
import { readStoredText } from '@/components/editor/read-stored-text'
import { showToast } from '@/platform/dialogs'
import { useVolumes } from './saving/useVolumes'
import type { ChapterText } from './useChapterText'

/** The chapter as the service keeps it, and the volumes that it can go into. */
export function useChapter(id: string, text: ChapterText) {
  const chapter = ref<NovelChapter | null>(null)
  const chapterOutline = ref('')
  const volumes = useVolumes(() => chapter.value?.novel_id)
  const loading = ref(false)
  const failed = ref(false)

  async function loadChapter() {
    if (!id) return
    loading.value = true
    failed.value = false
    try {
      const reply = await api.getChapter(id)
      if (!accepted(reply) || !reply.data) {
        failed.value = true
        return
      }
      text.load(readStoredText(reply.data.content))
      chapterOutline.value = reply.data.chapter_outline ?? ''
      chapter.value = reply.data
      if (reply.data.novel_id) void volumes.load()
    } catch {
      failed.value = true
      showToast('加载失败')
    } finally {
      loading.value = false
    }
  }

  return { chapter, chapterOutline, volumes, loading, failed, loadChapter }
}

export type Chapter = ReturnType<typeof useChapter>
