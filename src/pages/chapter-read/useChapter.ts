import { ref } from 'vue'
import { api } from '@/api'
import type { NovelChapter, NovelVolume } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { accepted } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import type { ChapterText } from './useChapterText'

/** The chapter as the service keeps it, and the volumes that it can go into. */
export function useChapter(id: string, text: ChapterText) {
  const chapter = ref<NovelChapter | null>(null)
  const chapterOutline = ref('')
  const volumes = ref<NovelVolume[]>([])
  const loading = ref(false)
  const failed = ref(false)

  async function loadVolumes(novelId: Id) {
    const novel = await api.getNovel(novelId).catch(() => null)
    if (!accepted(novel)) return
    const reply = await api.getVolumes({ novel_id: novelId }).catch(() => null)
    volumes.value = accepted(reply) ? (reply?.data ?? []) : []
  }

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
      text.load(reply.data.content)
      chapterOutline.value = reply.data.chapter_outline ?? ''
      chapter.value = reply.data
      // Only a save asks for them: the text needn't wait.
      if (reply.data.novel_id) void loadVolumes(reply.data.novel_id)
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
