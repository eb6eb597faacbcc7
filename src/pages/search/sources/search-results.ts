import { computed, reactive, ref, shallowRef } from 'vue'
import type { Id } from '@/api/records/reply'
import type { SearchResultItem, SourceKind } from './search-result-item'
import { loadSourcePage } from './sources'

/**
 * The search loads characters, articles and other kinds of results separately. After this time, the results that have
 * arrived are shown, without waiting for the others.
 */
const slowSourceMs = 1000

interface SourceState {
  kind: SourceKind
  page: number
  cursor: string
  hasMore: boolean
  error: string
}

export type SearchResults = ReturnType<typeof createSearchResults>

/**
 * The results of one search in several sources, such as characters and articles. All sources are loaded at the same
 * time, page by page. Call this again for each new search, so that late replies to an older one are not shown.
 */
export function createSearchResults(
  kinds: readonly SourceKind[],
  keyword: string,
  { size, maxPages = Infinity }: { size: number; maxPages?: number },
) {
  const sourceStates = reactive(
    kinds.map((kind): SourceState => ({ kind, page: 1, cursor: '', hasMore: true, error: '' })),
  )
  const items = shallowRef<SearchResultItem[]>([])
  const loading = ref(false)
  /**
   * Whether the user has reached the end of the list while a page was still loading. Then the next page is loaded
   * right after it.
   */
  let isNextPageWanted = false

  const failedSources = computed(() => sourceStates.filter(({ error }) => error))
  const unfinishedSources = computed(() => sourceStates.filter(({ hasMore, error }) => hasMore && !error))
  const failedSubmissionCalls = computed(() => failedSources.value.find(({ kind }) => kind === 'calls'))
  /**
   * Whether more results can be loaded. If one source fails, the others still load further pages. The source `calls`
   * (征稿, calls for submissions) is an exception: if it fails, the whole list stops until the user retries.
   */
  const hasMore = computed(() => unfinishedSources.value.length > 0 && !failedSubmissionCalls.value)

  /**
   * The error text at the end of the list; empty while more results can be loaded. If all of several sources have
   * failed, this is a general text and not the error of a single source.
   */
  const error = computed(() => {
    if (hasMore.value || !failedSources.value.length) return ''
    if (sourceStates.length === 1) return sourceStates[0].error
    return (
      (failedSources.value.length < sourceStates.length && failedSubmissionCalls.value?.error) || '加载失败'
    )
  })

  async function loadNextPage(source: SourceState): Promise<SearchResultItem[]> {
    const { page } = source
    const reply = await loadSourcePage(source.kind, { ...source, keyword, size })
    source.error = reply.error
    if (reply.error) return []
    // `removeItem` has lowered the page while it was loading.
    if (source.page !== page) return loadNextPage(source)
    const existingIds = new Set(items.value.map(({ _id }) => _id))
    const newItems = reply.items.filter(({ _id }) => !existingIds.has(_id) && existingIds.add(_id))
    // Some sources return the same page again and again. If a page contains nothing new, the source has ended.
    source.hasMore = reply.hasMore && newItems.length > 0 && source.page < maxPages
    source.page++
    source.cursor = reply.cursor
    return newItems
  }

  /**
   * Loads the next page of several sources. Results that arrive within a second are shown together, in the order of
   * `sources`. Later results are added at the end of the list.
   */
  async function loadSources(sources: SourceState[]) {
    if (loading.value || !sources.length) return
    loading.value = true
    const arrivedItems = sources.map((): SearchResultItem[] => [])
    let isLate = false
    const show = () => {
      items.value = [...items.value, ...arrivedItems.flatMap((items) => items.splice(0))]
    }
    const timer = setTimeout(() => {
      isLate = true
      show()
    }, slowSourceMs)
    await Promise.all(
      sources.map(async (source, index) => {
        arrivedItems[index] = await loadNextPage(source)
        if (isLate) show()
      }),
    )
    clearTimeout(timer)
    show()
    loading.value = false
    if (isNextPageWanted) void loadMore()
  }

  async function loadMore() {
    isNextPageWanted = loading.value && items.value.length > 0
    if (hasMore.value) await loadSources(unfinishedSources.value)
  }

  /** Removes a world or character that the user has deleted. */
  function removeItem(kind: SourceKind, id: Id) {
    const remaining = items.value.filter(({ _id }) => _id !== `${kind}_${id}`)
    if (remaining.length === items.value.length) return
    items.value = remaining
    const source = sourceStates.find((state) => state.kind === kind && state.hasMore)
    if (!source) return
    // The service now sends the next result at the end of a page that was loaded before. So load that page again.
    const count = remaining.filter(({ _type }) => _type === kind).length
    source.page = Math.min(source.page, Math.floor(count / size) + 1)
    if (!source.error) void loadSources([source])
  }

  return reactive({
    keyword,
    items,
    loading,
    hasMore,
    error,
    /** Loads the next page, or the first page if there are no results yet. */
    loadMore,
    removeItem,
    /** Loads the missing page of each source that has failed. */
    retry: () => loadSources(failedSources.value),
  })
}
