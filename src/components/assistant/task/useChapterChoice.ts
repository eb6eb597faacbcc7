import { computed, ref, shallowRef } from 'vue'
import type { Id } from '@/api/records/reply'
import { parseList, isSameId } from '@/api/replies'
import { onAppEvent } from '@/platform/events'
import { checkLogin } from '@/shell/check-login'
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

/** Besides the chapter itself. */
export const mostChapters = 10
const failed = '暂时无法读取章节列表'

export const chapterName = ({ chapter_num, title }: ChapterRow) => `第 ${chapter_num} 章 ${title}`

/** Which earlier chapters are read along with the current one. */
export function useChapterChoice(chapterId: () => Id | undefined) {
  const scope = shallowRef<ChapterScope | null>(null)
  const loading = ref(false)
  const error = ref('')
  /** In the order of the taps. */
  const chosen = ref<number[]>([])
  const filter = ref('')

  const shown = computed(() =>
    (scope.value?.previous ?? []).filter((chapter) => chapterName(chapter).includes(filter.value.trim())),
  )

  async function load() {
    if (loading.value) return
    loading.value = true
    error.value = ''
    try {
      const reply = await workbenchRequest<ChapterScope>('chapter_scope', { chapter_id: chapterId() })
      const isOurs = reply?.current && isSameId(reply.current.id, chapterId())
      const previous = parseList(reply?.previous)
      if (!isOurs || !previous) throw new Error(failed)
      scope.value = { ...reply, previous }
    } catch (failure: any) {
      error.value = failure?.message || failed
      if (failure?.code === 401) void checkLogin()
    }
    loading.value = false
  }

  onAppEvent('loginSuccess', () => void (error.value && load()))

  function open() {
    chosen.value = []
    filter.value = ''
    if (!scope.value) void load()
  }

  function toggle({ id }: ChapterRow) {
    const picked = Number(id)
    if (chosen.value.includes(picked)) chosen.value = chosen.value.filter((other) => other !== picked)
    else if (chosen.value.length < mostChapters) chosen.value = [...chosen.value, picked]
  }

  const ids = () => [Number(chapterId()), ...chosen.value]

  return { scope, loading, error, chosen, filter, shown, load, open, toggle, ids }
}
