import { ref } from 'vue'
import { api } from '@/api'
import type { NovelChapter } from '@/api/records/novel'
import { isSuccess, nonEmptyRecord, readableReason } from '@/api/replies'
import { withoutLoginPage } from '@/api/service-client'
import { normalizeChapterText } from '@/components/editor/normalize-chapter-text'
import { detailsReloader, updateDetails } from '@/components/editor/reload-details'
import { useVolumes } from './saving/useVolumes'
import type { ChapterText } from './useChapterText'

/** The chapter as it is stored on the service, and the volumes to which it can be added. */
export function useChapter(id: string, chapterText: ChapterText) {
  const chapter = ref<NovelChapter | null>(null)
  const chapterOutline = ref('')
  const volumes = useVolumes(() => chapter.value?.novel_id)
  const loading = ref(false)
  const failure = ref('')

  async function loadChapter() {
    if (!id) return
    loading.value = true
    failure.value = ''
    try {
      const reply = await api.getChapter(id)
      if (!isSuccess(reply)) throw reply
      const record = nonEmptyRecord(reply.data)
      if (!record) throw null
      chapterText.setSavedText(normalizeChapterText(record.content))
      chapterOutline.value = record.chapter_outline ?? ''
      chapter.value = record
      if (record.novel_id) void volumes.load()
    } catch (error) {
      failure.value = readableReason(error) || '加载失败'
    } finally {
      loading.value = false
    }
  }

  const loadAgain = detailsReloader(
    () => [chapter.value?.chapter_title, chapterOutline.value, chapter.value?.max_words],
    () => withoutLoginPage(() => api.getChapter(id)),
  )
  /**
   * Loads the chapter again and shows its newest title, outline and target length, but not its text. Resolves with that
   * text, which the user may have changed on another device.
   */
  async function reloadDetails() {
    const reply = await loadAgain()
    const record = nonEmptyRecord(reply.data)
    if (!isSuccess(reply) || !record) throw reply
    const { chapter_title, chapter_outline, max_words, target_words, content } = record
    updateDetails(chapterOutline, { value: chapter_outline ?? '' })
    updateDetails(chapter.value!, { chapter_title, max_words, target_words })
    return normalizeChapterText(content)
  }
  const loadText = async () => ({ text: await reloadDetails(), intel: null })

  return { chapter, chapterOutline, volumes, loading, failure, loadChapter, reloadDetails, loadText }
}

export type ChapterState = ReturnType<typeof useChapter>
