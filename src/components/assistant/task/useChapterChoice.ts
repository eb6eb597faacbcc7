import { computed, ref, shallowRef } from 'vue'
import type { Id } from '@/api/records/reply'
import { parseList, isSameId } from '@/api/replies'
import { onAppEvent } from '@/platform/events'
import { ensureLogin } from '@/shell/ensure-login'
import { workbenchRequest } from '../workbench-client'

export interface ChapterRow {
  id: Id
  chapter_num: number | string
  title: string
}
interface ChapterScope {
  current: ChapterRow
  previous: ChapterRow[]
}

/** Does not include the current chapter, which AI always reads as well. */
export const maxEarlierChapters = 10
const failedText = '暂时无法读取章节列表'

export const chapterName = ({ chapter_num, title }: ChapterRow) => `第 ${chapter_num} 章 ${title}`

/** The earlier chapters that AI reads for an analysis of the current one. */
export function useChapterChoice(chapterId: () => Id | undefined) {
  const chapterChoices = shallowRef<ChapterScope | null>(null)
  const loading = ref(false)
  const error = ref('')
  /** In the order in which the user has chosen them. */
  const chosenIds = ref<number[]>([])
  const filter = ref('')

  const filteredChapters = computed(() =>
    (chapterChoices.value?.previous ?? []).filter((chapter) =>
      chapterName(chapter).includes(filter.value.trim()),
    ),
  )

  async function load() {
    if (loading.value) return
    loading.value = true
    error.value = ''
    try {
      const reply = await workbenchRequest<ChapterScope>('chapter_scope', { chapter_id: chapterId() })
      const isOurs = reply?.current && isSameId(reply.current.id, chapterId())
      const previous = parseList(reply?.previous)
      if (!isOurs || !previous) throw new Error(failedText)
      chapterChoices.value = { ...reply, previous }
    } catch (failure: any) {
      error.value = failure?.message || failedText
      if (failure?.code === 401) void ensureLogin()
    }
    loading.value = false
  }

  onAppEvent('loginSuccess', () => {
    if (error.value) void load()
  })

  function resetAndLoad() {
    chosenIds.value = []
    filter.value = ''
    if (!chapterChoices.value) void load()
  }

  function toggle({ id }: ChapterRow) {
    const pickedId = Number(id)
    if (chosenIds.value.includes(pickedId))
      chosenIds.value = chosenIds.value.filter((other) => other !== pickedId)
    else if (chosenIds.value.length < maxEarlierChapters) chosenIds.value = [...chosenIds.value, pickedId]
  }

  const idsToRead = () => [Number(chapterId()), ...chosenIds.value]

  return {
    chapterChoices,
    loading,
    error,
    chosenIds,
    filter,
    filteredChapters,
    load,
    resetAndLoad,
    toggle,
    idsToRead,
  }
}
