import { computed, ref, shallowRef, toRaw, type Ref } from 'vue'
import { isSameId, readableReason } from '@/api/replies'
import { onAppEvent } from '@/platform/events'
import { readListPage, type PageOfRows } from './list-page'
import { withMoved } from './moved-row'
import { tryMissingPictures } from './useMissingPictures'
import { useNewest } from './useNewest'

export interface PageRequest {
  /** From 1. */
  page: number
  /** Where the last page ended; empty for the first. */
  cursor: string
}

export interface PagedListOptions<T> {
  /** How the service pages this list. */
  by?: 'page' | 'cursor'
  /** Rows of a full page. */
  pageSize?: number
  /** Whether the total that the service gives tells where the list ends. */
  endsAtTotal?: boolean
  /** A row whose key is there already is dropped; one without a key never is. */
  keyOf?: (row: T) => unknown
  /**
   * Picks the rows out of the reply's data when they go by a name of their own, or turns them into another form. The data
   * is the innermost of the reply, which no type of a call describes.
   */
  rows?: (data: any) => T[] | undefined
  /** What is there before anything is asked for, such as rows from a cache. */
  kept?: T[]
  /** Told where the service gives no reason. */
  failedText?: string
}

const firstPage: PageRequest = { page: 1, cursor: '' }
const mostRefreshed = 5

/**
 * A list that grows page by page. `load` sends the request and returns the reply as it came.
 *
 *     const works = reactive(usePagedList<Work>(({ page }) => api.getWorks({ page, page_size: 20 })))
 *
 *     <empty-state v-if="works.empty" title="还没有作品" />
 *     <loading-more :status="works.status" @load="works.loadMore" @retry="works.loadMore" />
 */
export function usePagedList<T = any>(
  load: (request: PageRequest) => Promise<unknown>,
  {
    by = 'page',
    pageSize = 20,
    endsAtTotal = true,
    keyOf = (row: any) => row?.id,
    rows: pick,
    kept = [],
    failedText = '加载失败',
  }: PagedListOptions<T> = {},
) {
  const rows = ref(kept) as Ref<T[]>
  const total = ref<number>()
  const data = shallowRef<Record<string, any>>({})
  const loading = ref(false)
  const loaded = ref(false)
  const hasMore = ref(true)
  const error = ref('')

  const newest = useNewest()
  let next = firstPage
  let replaces = true
  /** Rows on the screen that the service no longer lists. */
  let unlisted = 0
  const listed = () => rows.value.length - unlisted

  const empty = computed(() => loaded.value && !rows.value.length && !hasMore.value)
  const status = computed(() => {
    if (empty.value) return 'idle'
    if (loading.value) return 'loading'
    if (error.value) return 'error'
    if (!loaded.value) return 'idle'
    return hasMore.value ? 'more' : 'nomore'
  })

  const read = async (request: PageRequest) => readListPage<T>(await load(request), pick)

  async function run(): Promise<void> {
    loading.value = true
    error.value = ''
    const asked = next
    const shown = rows.value
    try {
      const page = await newest(read(asked))
      if (!page) return
      // The reply knows nothing of what was moved or taken out meanwhile.
      if (next !== asked || (replaces && rows.value !== shown)) return run()
      take(page, asked)
    } catch (failure) {
      error.value = readableReason(failure) || failedText
      if (!rows.value.length) loaded.value = false
    }
    loading.value = false
  }

  /** Adds the rows that are not there yet, and returns how many those are. */
  function append(received: T[]) {
    const keys = new Set(rows.value.map(keyOf).filter(isKey).map(String))
    const fresh = received.filter((row) => {
      const key = keyOf(row)
      if (!isKey(key)) return true
      if (keys.has(String(key))) return false
      return keys.add(String(key))
    })
    rows.value = [...rows.value, ...fresh]
    return fresh.length
  }

  function take(page: PageOfRows<T>, asked: PageRequest) {
    if (replaces) {
      rows.value = []
      unlisted = 0
      tryMissingPictures()
    }
    const fresh = append(page.rows)
    total.value = page.total
    data.value = page.data
    hasMore.value = moreFollows(page, asked, fresh)
    next = { page: asked.page + 1, cursor: page.nextCursor }
    replaces = false
    loaded.value = true
  }

  function moreFollows({ rows: received, ...page }: PageOfRows<T>, asked: PageRequest, fresh: number) {
    if (by === 'cursor')
      return page.hasMore !== false && page.nextCursor !== '' && page.nextCursor !== asked.cursor
    if (!received.length) return false
    if (page.hasMore !== undefined) return page.hasMore
    if (page.totalPages !== undefined) return asked.page < page.totalPages
    if (endsAtTotal && page.total !== undefined) return listed() < page.total
    return fresh > 0 && received.length >= pageSize
  }

  /** The next page; after a failure the page that failed. */
  async function loadMore() {
    if (!loading.value && (hasMore.value || error.value)) await run()
  }

  /** From the first page again. The rows stay until the new ones are here. */
  function reload() {
    next = firstPage
    replaces = true
    return run()
  }

  const readPage = async (asked: PageRequest) => ({ asked, page: await read(asked) })
  const readAtOnce = (count: number) =>
    Promise.all(Array.from({ length: count }, (_, index) => readPage({ page: index + 1, cursor: '' })))
  /** Each page tells where the next one begins. */
  async function readInTurn(count: number, asked = firstPage): ReturnType<typeof readAtOnce> {
    const first = await readPage(asked)
    const following = { page: asked.page + 1, cursor: first.page.nextCursor }
    return [first, ...(following.cursor && count > 1 ? await readInTurn(count - 1, following) : [])]
  }

  /** The pages on the screen once more, five at most, without a sign of it. A failure leaves them as they are. */
  async function refresh() {
    if (loading.value) return
    if (!loaded.value) return reload()
    const shown = rows.value
    const end = { next, hasMore: hasMore.value }
    const shownPages = by === 'cursor' ? next.page - 1 : Math.ceil(shown.length / pageSize) || 1
    const count = Math.min(shownPages, mostRefreshed)
    const pages = await newest((by === 'cursor' ? readInTurn : readAtOnce)(count)).catch(() => undefined)
    if (!pages || rows.value !== shown || next !== end.next) return
    error.value = ''
    replaces = true
    pages.forEach(({ page, asked }) => take(page, asked))
    if (shownPages > count && hasMore.value) keepBeyond(shown, end)
  }

  /** Whether the service has it no more, as far as it says so. */
  async function lacks(row: T) {
    await refresh()
    return !rows.value.some((other) => isSameId(keyOf(other), keyOf(row)))
  }

  /** What followed the last refreshed row stays, and with it the place of whoever has scrolled there. */
  function keepBeyond(shown: T[], end: { next: PageRequest; hasMore: boolean }) {
    const last = String(keyOf(rows.value.at(-1)!))
    append(shown.slice(shown.findIndex((row) => String(keyOf(row)) === last) + 1))
    hasMore.value = end.hasMore
    next = end.next
    askAgainForMoved()
  }

  /** Rows that have moved up stand on an earlier page now; a cursor still names its place. */
  function askAgainForMoved() {
    if (by === 'cursor') return
    next = { ...next, page: Math.min(next.page, Math.floor(listed() / pageSize) + 1) }
  }

  /** For another kind or another search, whose old rows would mislead. */
  function restart() {
    rows.value = []
    loaded.value = false
    return reload()
  }

  /** Takes out a deleted row, also when the list was read again since it was chosen. */
  function remove(row: T) {
    const key = keyOf(row)
    const isGone = (other: T) => (isKey(key) ? isSameId(keyOf(other), key) : toRaw(other) === toRaw(row))
    if (total.value && rows.value.some(isGone)) total.value--
    rows.value = rows.value.filter((other) => !isGone(other))
    askAgainForMoved()
  }

  /** One more row is gone from the service's list, but stays in sight until this one is loaded again. */
  function unlist() {
    unlisted++
    if (total.value) total.value--
    askAgainForMoved()
  }

  /** Puts a row at another place, until the list is loaded again. */
  function move(from: number, to: number) {
    rows.value = withMoved(rows.value, from, to)
  }

  // What failed because the login had ended is asked for by the page that lies beneath the login.
  onAppEvent('loginSuccess', () => void (error.value && run()))

  return {
    rows,
    total,
    data,
    loading,
    empty,
    status,
    error,
    loadMore,
    reload,
    refresh,
    lacks,
    restart,
    remove,
    unlist,
    move,
  }
}

const isKey = (key: unknown) => key !== undefined && key !== null && key !== ''
