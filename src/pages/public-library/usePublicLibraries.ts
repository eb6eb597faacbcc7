import { computed, reactive, toRefs } from 'vue'
import { api } from '@/api'
import type { PublicLibrary } from '@/api/records/library'
import { usePagedList } from '@/composables/usePagedList'

const pageSize = 20
/**
 * Used while only free libraries are shown: if a page contains fewer of them than this, the next page is loaded at
 * once.
 */
const minFreeRows = 5

const isFree = ({ price }: PublicLibrary) => !Number(price)

/**
 * The list of public libraries, such as writing styles for AI that users share. It can be filtered by category and
 * keyword, sorted, or limited to free libraries.
 */
export function usePublicLibraries(category: string) {
  const filter = reactive({ category, sort: 'random', keyword: '' })
  const isFreeOnly = computed(() => filter.sort === 'free')

  const list = usePagedList<PublicLibrary>(
    ({ page }) =>
      api.getPublicLibraries({
        sort: isFreeOnly.value ? 'random' : filter.sort,
        page,
        page_size: pageSize,
        ...(filter.category !== 'all' && { category: filter.category }),
        ...(filter.keyword && { keyword: filter.keyword }),
      }),
    { pageSize, endsAtTotal: false },
  )
  /** The service cannot filter by price, so the free libraries are picked from the pages loaded so far. */
  const rows = computed(() => (isFreeOnly.value ? list.rows.value.filter(isFree) : list.rows.value))
  const empty = computed(() => !rows.value.length && !list.loading.value && !list.error.value)
  /**
   * The number above the list: how many libraries there are or, if only free ones are shown, how many of them are
   * loaded so far. Undefined until the first page is loaded.
   */
  const libraryCount = computed(() => {
    if (!rows.value.length && !empty.value) return undefined
    return isFreeOnly.value ? rows.value.length : list.total.value || rows.value.length
  })

  /**
   * Runs `load`, which loads one page. If that page has too few free libraries, the next page is loaded too, but
   * never a third: there may be many pages without any free library.
   */
  async function loadEnough(load: () => Promise<void>, previousCount: number) {
    await load()
    if (isFreeOnly.value && rows.value.length - previousCount < minFreeRows && !list.error.value)
      await list.loadMore()
  }

  function changeFilter(change: Partial<typeof filter>) {
    Object.assign(filter, change)
    return change.sort ? loadEnough(list.clearAndReload, 0) : list.clearAndReload()
  }

  return {
    ...toRefs(filter),
    rows,
    libraryCount,
    status: list.status,
    error: list.error,
    empty,
    changeFilter,
    reload: list.reload,
    loadMore: () => loadEnough(list.loadMore, rows.value.length),
  }
}
