import { computed, ref, shallowRef, toRaw, type Ref } from 'vue'
import { isSameId, readableReason } from '@/api/replies'
import { onAppEvent } from '@/platform/events'
import { readListPage, type ParsedListPage } from './list-page'
import { withRowMoved } from './reorder'
import { retryFailedImages } from './useFailedImages'
import { useNewestRequest } from './useNewestRequest'

export interface PageRequest {
  /** Starts at 1. */
  page: number
  /** The `nextCursor` of the page before; empty for the first page. */
  cursor: string
}

export interface PagedListOptions<T> {
  pagedBy?: 'page' | 'cursor'
  pageSize?: number
  /** Set this to false if the service sends a `total` that is not the length of the list. */
  endsAtTotal?: boolean
  /** Rows with the same key are shown once. Rows without a key are all shown. */
  keyOf?: (row: T) => unknown
  /**
   * Reads the rows from a reply. Only needed if the field that contains them has an unusual name, or if the rows have
   * to be converted. `data` is the innermost `data` field of the reply, such as `reply.data.data`.
   */
  readRows?: (data: any) => T[] | undefined
  /** Shown until the first page has loaded, such as rows from a cache. */
  initialRows?: T[]
  /** The error text if the service gives no reason. */
  failedText?: string
}

const firstPage: PageRequest = { page: 1, cursor: '' }
const maxRefreshedPages = 5

/**
 * A list that loads page by page. `load` sends the request for one page and returns the whole reply.
 *
 *     const works = reactive(usePagedList<Work>(({ page }) => api.getWorks({ page, page_size: 20 })))
 *
 *     <empty-state v-if="works.empty" title="还没有作品" />
 *     <loading-more :status="works.status" @load="works.loadMore" @retry="works.loadMore" />
 */
export function usePagedList<T = any>(
  load: (request: PageRequest) => Promise<unknown>,
  {
    pagedBy = 'page',
    pageSize = 20,
    endsAtTotal = true,
    keyOf = (row: any) => row?.id,
    readRows,
    initialRows = [],
    failedText = '加载失败',
  }: PagedListOptions<T> = {},
) {
  const rows = ref(initialRows) as Ref<T[]>
  const total = ref<number>()
  const lastPageData = shallowRef<Record<string, any>>({})
  const loading = ref(false)
  const loaded = ref(false)
  const hasMore = ref(true)
  const error = ref('')

  const ifNewest = useNewestRequest()
  let nextPage = firstPage
  /** Whether the next page replaces the current rows instead of following them. */
  let replacesRows = true
  /**
   * The number of rows on the screen that are no longer in the service's list, such as messages that the user has
   * read while only unread ones are listed.
   */
  let unlistedCount = 0
  const listedCount = () => rows.value.length - unlistedCount

  const empty = computed(() => loaded.value && !rows.value.length && !hasMore.value)
  const status = computed(() => {
    if (empty.value) return 'idle'
    if (loading.value) return 'loading'
    if (error.value) return 'error'
    if (!loaded.value) return 'idle'
    return hasMore.value ? 'more' : 'nomore'
  })

  const read = async (request: PageRequest) => readListPage<T>(await load(request), readRows)

  async function loadNext(): Promise<void> {
    loading.value = true
    error.value = ''
    const request = nextPage
    const rowsBefore = rows.value
    try {
      const page = await ifNewest(read(request))
      if (!page) return
      // If rows were moved or removed while this page was loading, the reply may still contain the old order. So load
      // the page again.
      if (nextPage !== request || (replacesRows && rows.value !== rowsBefore)) return loadNext()
      addPage(page, request)
    } catch (failure) {
      error.value = readableReason(failure) || failedText
      if (!rows.value.length) loaded.value = false
    }
    loading.value = false
  }

  /** Adds the rows that are not in the list yet, and returns their number. */
  function append(received: T[]) {
    const keys = new Set(rows.value.map(keyOf).filter(isKey).map(String))
    const newRows = received.filter((row) => {
      const key = keyOf(row)
      if (!isKey(key)) return true
      if (keys.has(String(key))) return false
      return keys.add(String(key))
    })
    rows.value = [...rows.value, ...newRows]
    return newRows.length
  }

  function addPage(page: ParsedListPage<T>, request: PageRequest) {
    if (replacesRows) {
      rows.value = []
      unlistedCount = 0
      retryFailedImages()
    }
    const newCount = append(page.rows)
    total.value = page.total
    lastPageData.value = page.data
    hasMore.value = hasMorePages(page, request, newCount)
    nextPage = { page: request.page + 1, cursor: page.nextCursor }
    replacesRows = false
    loaded.value = true
  }

  function hasMorePages(
    { rows: received, ...page }: ParsedListPage<T>,
    request: PageRequest,
    newCount: number,
  ) {
    if (pagedBy === 'cursor')
      return page.hasMore !== false && page.nextCursor !== '' && page.nextCursor !== request.cursor
    if (!received.length) return false
    if (page.hasMore !== undefined) return page.hasMore
    if (page.totalPages !== undefined) return request.page < page.totalPages
    if (endsAtTotal && page.total !== undefined) return listedCount() < page.total
    return newCount > 0 && received.length >= pageSize
  }

  /** Loads the next page, or the page that failed to load. */
  async function loadMore() {
    if (!loading.value && (hasMore.value || error.value)) await loadNext()
  }

  /** Loads the first page again. The old rows stay on the screen until it has arrived. */
  function reload() {
    nextPage = firstPage
    replacesRows = true
    return loadNext()
  }

  const readWithRequest = async (request: PageRequest) => ({ request, page: await read(request) })
  const readParallel = (count: number) =>
    Promise.all(Array.from({ length: count }, (_, index) => readWithRequest({ page: index + 1, cursor: '' })))
  /** Loads the pages one after the other, because each page contains the cursor of the next one. */
  async function readInSequence(count: number, request = firstPage): ReturnType<typeof readParallel> {
    const first = await readWithRequest(request)
    const following = { page: request.page + 1, cursor: first.page.nextCursor }
    return [first, ...(following.cursor && count > 1 ? await readInSequence(count - 1, following) : [])]
  }

  /**
   * Loads the rows of the list again without a loading indicator, but at most the first five pages. Rows further down
   * stay as they are. If a page cannot be loaded, the whole list stays unchanged.
   */
  async function refresh() {
    if (loading.value) return
    if (!loaded.value) return reload()
    const rowsBefore = rows.value
    const end = { nextPage, hasMore: hasMore.value }
    const pageCount = pagedBy === 'cursor' ? nextPage.page - 1 : Math.ceil(rowsBefore.length / pageSize) || 1
    const refreshedCount = Math.min(pageCount, maxRefreshedPages)
    const pages = await ifNewest(
      (pagedBy === 'cursor' ? readInSequence : readParallel)(refreshedCount),
    ).catch(() => undefined)
    if (!pages || rows.value !== rowsBefore || nextPage !== end.nextPage) return
    error.value = ''
    replacesRows = true
    pages.forEach(({ page, request }) => addPage(page, request))
    if (pageCount > refreshedCount && hasMore.value) appendUnrefreshed(rowsBefore, end)
  }

  async function isGoneAfterRefresh(row: T) {
    await refresh()
    return !rows.value.some((other) => isSameId(keyOf(other), keyOf(row)))
  }

  /**
   * A refresh loads at most five pages. Adds the old rows that were below these pages, so that the scroll position
   * does not change.
   */
  function appendUnrefreshed(rowsBefore: T[], end: { nextPage: PageRequest; hasMore: boolean }) {
    const lastKey = String(keyOf(rows.value.at(-1)!))
    append(rowsBefore.slice(rowsBefore.findIndex((row) => String(keyOf(row)) === lastKey) + 1))
    hasMore.value = end.hasMore
    nextPage = end.nextPage
    adjustNextPage()
  }

  /**
   * Lowers the number of the next page after rows were removed, because the following rows have moved to an earlier
   * page. A cursor does not depend on the number of rows, so it stays.
   */
  function adjustNextPage() {
    if (pagedBy === 'cursor') return
    nextPage = { ...nextPage, page: Math.min(nextPage.page, Math.floor(listedCount() / pageSize) + 1) }
  }

  /** Removes the old rows at once. Use it after a change of the filter or the search text. */
  function clearAndReload() {
    rows.value = []
    loaded.value = false
    return reload()
  }

  /** Removes a deleted row from the list. `row` may be an old copy, from before a reload. */
  function removeRow(row: T) {
    const key = keyOf(row)
    const isRemovedRow = (other: T) =>
      isKey(key) ? isSameId(keyOf(other), key) : toRaw(other) === toRaw(row)
    if (total.value && rows.value.some(isRemovedRow)) total.value--
    rows.value = rows.value.filter((other) => !isRemovedRow(other))
    adjustNextPage()
  }

  /**
   * Call this when a row has left the service's list but stays on the screen, such as a message that was read while only
   * unread ones are listed. Otherwise the next page would skip a row.
   */
  function noteRowLeftList() {
    unlistedCount++
    if (total.value) total.value--
    adjustNextPage()
  }

  /** Moves a row on the screen. The service is not told. */
  function move(from: number, to: number) {
    rows.value = withRowMoved(rows.value, from, to)
  }

  // Try again after a login: the request may have failed because the old login had expired.
  onAppEvent('loginSuccess', () => {
    if (error.value) void loadNext()
  })

  return {
    rows,
    total,
    lastPageData,
    loading,
    empty,
    status,
    error,
    loadMore,
    reload,
    refresh,
    isGoneAfterRefresh,
    clearAndReload,
    removeRow,
    noteRowLeftList,
    move,
  }
}

const isKey = (key: unknown) => key !== undefined && key !== null && key !== ''
