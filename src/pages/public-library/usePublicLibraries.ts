import { computed, reactive, toRefs } from 'vue'
import { api } from '@/api'
import type { PublicLibrary } from '@/api/records/library'
import { usePagedList } from '@/composables/usePagedList'

const pageSize = 20
/** With fewer free ones, a page is followed by the next at once. */
const enough = 5

const isFree = ({ price }: PublicLibrary) => !Number(price)

/** Public libraries of one category, in one order or only the free ones, in which the keyword stands. */
export function usePublicLibraries(category: string) {
  const filter = reactive({ category, sort: 'random', keyword: '' })
  const picksFree = computed(() => filter.sort === 'free')

  const list = usePagedList<PublicLibrary>(
    ({ page }) =>
      api.getPublicLibraries({
        sort: picksFree.value ? 'random' : filter.sort,
        page,
        page_size: pageSize,
        ...(filter.category !== 'all' && { category: filter.category }),
        ...(filter.keyword && { keyword: filter.keyword }),
      }),
    { pageSize, endsAtTotal: false },
  )
  /** The service knows no list of free ones: they are picked out of what has been loaded. */
  const rows = computed(() => (picksFree.value ? list.rows.value.filter(isFree) : list.rows.value))
  const empty = computed(() => !rows.value.length && !list.loading.value && !list.error.value)
  /** Undefined while nothing is known of them. */
  const count = computed(() => {
    if (!rows.value.length && !empty.value) return undefined
    return picksFree.value ? rows.value.length : list.total.value || rows.value.length
  })

  /** At most one page more, however few it brings. */
  async function withEnough(load: () => Promise<void>, before: number) {
    await load()
    if (picksFree.value && rows.value.length - before < enough && !list.error.value) await list.loadMore()
  }

  function show(change: Partial<typeof filter>) {
    Object.assign(filter, change)
    return change.sort ? withEnough(list.clearAndReload, 0) : list.clearAndReload()
  }

  return {
    ...toRefs(filter),
    rows,
    count,
    status: list.status,
    error: list.error,
    empty,
    show,
    reload: list.reload,
    loadMore: () => withEnough(list.loadMore, rows.value.length),
  }
}
