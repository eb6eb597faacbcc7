import type { Ref } from 'vue'
import { api } from '@/api'
import type { NovelChapter } from '@/api/records/novel'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, listOrEmpty } from '@/api/replies'
import { saveInOrder } from '@/components/editor/save-in-order'
import { isSameTrimmed, createOnceSender, type PendingCreation } from '@/composables/send-once'
import type { ChapterFields } from './useChapterForm'

/** Creates a new chapter only once, even if the user has to save several times because a reply was lost. */
export function useChapterCreation(
  novel_id: string | undefined,
  pendingCreation: Ref<PendingCreation | null>,
) {
  let existingChapters: NovelChapter[] | null = null
  const loadRows = () => api.getChapters(novel_id!)
  /**
   * Call this when the user saves, not when the page opens. It reads `pendingCreation`, an earlier request that may
   * already have created the chapter. This request is only known after the user has restored the unsaved form.
   */
  const createSender = () =>
    createOnceSender<ChapterFields, NovelChapter>({
      send: (fields) => api.createChapter({ novel_id, ...fields }),
      existingRows: () => existingChapters,
      loadRows,
      isCreatedFrom: (chapter, { chapter_title }) => isSameTrimmed(chapter.chapter_title, chapter_title),
      retryKey: ({ chapter_title }) => chapter_title,
      pending: pendingCreation.value,
      storePending: (next) => (pendingCreation.value = next),
    })
  let send: ReturnType<typeof createSender> | undefined
  let createdId: Id | undefined

  async function loadExistingChapters() {
    const reply = novel_id ? await loadRows().catch(() => null) : null
    if (isSuccess(reply)) existingChapters = listOrEmpty(reply?.data)
  }

  async function create(fields: ChapterFields): Promise<ApiReply> {
    if (createdId === undefined) {
      const isFirstAttempt = !send && !pendingCreation.value
      send ??= createSender()
      const reply = await send(fields)
      if (isSuccess(reply)) createdId = reply.data?.id
      if (isFirstAttempt || createdId === undefined) return reply
    }
    // The chapter may have been created by an earlier save, with another text. So update it with the current fields.
    return saveInOrder(`chapter:${createdId}`, () => api.updateChapter({ id: createdId!, ...fields }))
  }

  return { loadExistingChapters, create }
}
