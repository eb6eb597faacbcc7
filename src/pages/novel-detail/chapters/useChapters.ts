import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { threeTries } from '@/api/auto-retry'
import type { NovelChapter } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { isSuccess, parseList, isSameId, listOrEmpty, replyText } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { chapterNumber, useChapterSearch } from './useChapterSearch'

type Place = NovelChapter['volume_id']

/** The one list of a novel's chapters. Which volume each stands in is written on the chapter itself. */
export function useChapters(novelId: string) {
  /** Thousands of them: replaced as a whole, not watched row by row. */
  const all = shallowRef<NovelChapter[]>([])
  const loaded = ref(false)
  const { findAll, ...search } = useChapterSearch(all)
  const newest = useNewestRequest()

  const latest = computed(() =>
    all.value.reduce<NovelChapter | null>(
      (latest, chapter) => (latest && chapterNumber(latest) >= chapterNumber(chapter) ? latest : chapter),
      null,
    ),
  )
  const totalWords = computed(() =>
    all.value.reduce((sum, { word_count }) => sum + (Number.parseInt(String(word_count), 10) || 0), 0),
  )

  /** Every chapter's last move. An answer that was asked for before it would move the chapter back. */
  const moves = new Map<string, number>()
  let lastMove = 0
  const hasMovedSince = (move: number, { id }: NovelChapter) => (moves.get(String(id)) ?? 0) > move

  function place(placeOf: (chapter: NovelChapter) => Place) {
    const placed = all.value.map((chapter) => {
      const volume_id = placeOf(chapter)
      return isSameId(volume_id, chapter.volume_id) ? chapter : { ...chapter, volume_id }
    })
    if (placed.some((chapter, at) => chapter !== all.value[at])) all.value = placed
  }

  /** Returns why they did not come, in the service's words. Those that are there stay. */
  async function reload(): Promise<string | undefined> {
    const before = lastMove
    const reply = await newest(threeTries(() => api.getChapters(novelId)))
    if (reply === undefined) return
    const rows = listOrEmpty<NovelChapter>(reply?.data)
    if (!rows.length && !isSuccess(reply)) return replyText(reply, '加载失败')
    const places = new Map(all.value.map(({ id, volume_id }) => [String(id), volume_id]))
    all.value = rows
    loaded.value = true
    place((chapter) =>
      chapter.volume_id === undefined || hasMovedSince(before, chapter)
        ? places.get(String(chapter.id))
        : chapter.volume_id,
    )
    findAll()
  }

  /** Asks what stands in a volume. It is not empty because a request has failed. */
  async function reloadVolume(volume: Id) {
    const before = lastMove
    const reply = await api.getVolumeChapters({ volume_id: volume }).catch(() => null)
    const inside = isSuccess(reply) && parseList<NovelChapter>(reply?.data)
    if (!inside) return
    const ids = new Set(inside.map(({ id }) => String(id)))
    place((chapter) => {
      if (hasMovedSince(before, chapter)) return chapter.volume_id
      if (ids.has(String(chapter.id))) return volume
      return isSameId(chapter.volume_id, volume) ? null : chapter.volume_id
    })
  }

  /** Into a volume or out of all, as the service has just done. */
  function move(moved: NovelChapter, volume: Id | null) {
    moves.set(String(moved.id), ++lastMove)
    place((chapter) => (isSameId(chapter.id, moved.id) ? volume : chapter.volume_id))
  }

  function open(id: Id) {
    if (!id) return showToast('章节ID无效')
    return navigateTo('/pages/chapter-read/chapter-read', { novelId, chapterId: id })
  }

  return { all, loaded, ...search, latest, totalWords, reload, reloadVolume, move, open }
}

export type Chapters = ReturnType<typeof useChapters>
