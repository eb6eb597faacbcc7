import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { tryThreeTimes } from '@/api/auto-retry'
import type { NovelChapter } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { isSuccess, parseList, isSameId, listOrEmpty, replyText } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { chapterNumber, useChapterSearch } from './useChapterSearch'

type VolumeId = NovelChapter['volume_id']

/** The chapters of a novel. The `volume_id` of a chapter tells which volume it belongs to. */
export function useChapters(novelId: string) {
  /** Shallow, because a novel may have thousands of chapters. To change one, replace the whole list. */
  const all = shallowRef<NovelChapter[]>([])
  const loaded = ref(false)
  const { clearFilter, ...search } = useChapterSearch(all)
  const ifNewest = useNewestRequest()

  const latestChapter = computed(() =>
    all.value.reduce<NovelChapter | null>(
      (latest, chapter) => (latest && chapterNumber(latest) >= chapterNumber(chapter) ? latest : chapter),
      null,
    ),
  )
  const totalWords = computed(() =>
    all.value.reduce((sum, { word_count }) => sum + (Number.parseInt(String(word_count), 10) || 0), 0),
  )

  /**
   * All moves of chapters into or out of a volume are numbered in their order. This map contains the number of each
   * chapter's last move, by the id of the chapter.
   *
   * If a chapter was moved while a request was running, the reply may still contain its old volume. That volume is
   * ignored, so that the chapter does not jump back.
   */
  const lastMoveNumbers = new Map<string, number>()
  let moveCount = 0
  const hasMovedSince = (moveNumber: number, { id }: NovelChapter) =>
    (lastMoveNumbers.get(String(id)) ?? 0) > moveNumber

  function setVolumeIds(volumeIdOf: (chapter: NovelChapter) => VolumeId) {
    const updated = all.value.map((chapter) => {
      const volume_id = volumeIdOf(chapter)
      return isSameId(volume_id, chapter.volume_id) ? chapter : { ...chapter, volume_id }
    })
    if (updated.some((chapter, index) => chapter !== all.value[index])) all.value = updated
  }

  /** If the chapters cannot be loaded, resolves with the error text or rejects. The old list stays in both cases. */
  async function reload(): Promise<string | undefined> {
    const moveCountBefore = moveCount
    const reply = await ifNewest(tryThreeTimes(() => api.getChapters(novelId)))
    if (reply === undefined) return
    const rows = listOrEmpty<NovelChapter>(reply?.data)
    if (!rows.length && !isSuccess(reply)) return replyText(reply, '加载失败')
    const volumeIds = new Map(all.value.map(({ id, volume_id }) => [String(id), volume_id]))
    all.value = rows
    loaded.value = true
    setVolumeIds((chapter) =>
      chapter.volume_id === undefined || hasMovedSince(moveCountBefore, chapter)
        ? volumeIds.get(String(chapter.id))
        : chapter.volume_id,
    )
    clearFilter()
  }

  /**
   * Loads the chapters of a volume, and updates the `volume_id` of every chapter accordingly. A failed request
   * changes nothing.
   */
  async function loadVolumeChapters(volumeId: Id) {
    const moveCountBefore = moveCount
    const reply = await api.getVolumeChapters({ volume_id: volumeId }).catch(() => null)
    const volumeChapters = isSuccess(reply) && parseList<NovelChapter>(reply?.data)
    if (!volumeChapters) return
    const ids = new Set(volumeChapters.map(({ id }) => String(id)))
    setVolumeIds((chapter) => {
      if (hasMovedSince(moveCountBefore, chapter)) return chapter.volume_id
      if (ids.has(String(chapter.id))) return volumeId
      return isSameId(chapter.volume_id, volumeId) ? null : chapter.volume_id
    })
  }

  /** Updates the list after the service has added a chapter to a volume, or removed it from its volume (null). */
  function applyMove(moved: NovelChapter, volumeId: Id | null) {
    lastMoveNumbers.set(String(moved.id), ++moveCount)
    setVolumeIds((chapter) => (isSameId(chapter.id, moved.id) ? volumeId : chapter.volume_id))
  }

  function open(id: Id) {
    if (!id) return showToast('章节ID无效')
    return navigateTo('/pages/chapter-read/chapter-read', { novelId, chapterId: id })
  }

  return { all, loaded, ...search, latestChapter, totalWords, reload, loadVolumeChapters, applyMove, open }
}

export type Chapters = ReturnType<typeof useChapters>
