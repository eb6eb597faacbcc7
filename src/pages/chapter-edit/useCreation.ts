import type { Ref } from 'vue'
import { api } from '@/api'
import type { NovelChapter } from '@/api/records/novel'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, listOrEmpty } from '@/api/replies'
import { isSameTitle, sendOnce, type PendingCreation } from '@/composables/send-once'
import type { ChapterFields } from './useChapterForm'

/** Creates the chapter once, however often its author has to try. */
export function useCreation(novel_id: string | undefined, unanswered: Ref<PendingCreation | null>) {
  let before: NovelChapter[] | null = null
  const loadRows = () => api.getChapters(novel_id!)
  /** Not before its author has decided about what an earlier visit has left. */
  const begin = () =>
    sendOnce<ChapterFields, NovelChapter>({
      send: (fields) => api.createChapter({ novel_id, ...fields }),
      existingRows: () => before,
      loadRows,
      isCreatedFrom: (chapter, { chapter_title }) => isSameTitle(chapter.chapter_title, chapter_title),
      compareBy: ({ chapter_title }) => chapter_title,
      pending: unanswered.value,
      storePending: (next) => (unanswered.value = next),
    })
  let send: ReturnType<typeof begin> | undefined
  let created: Id | undefined

  async function noteChapters() {
    const reply = novel_id ? await loadRows().catch(() => null) : null
    if (isSuccess(reply)) before = listOrEmpty(reply?.data)
  }

  async function create(fields: ChapterFields): Promise<ApiReply> {
    if (created === undefined) {
      const isNew = !send && !unanswered.value
      send ??= begin()
      const reply = await send(fields)
      if (isSuccess(reply)) created = reply.data?.id
      if (isNew || created === undefined) return reply
    }
    // It may hold the text of an earlier try.
    return api.updateChapter({ id: created, ...fields })
  }

  return { noteChapters, create }
}
