import { shallowRef } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import type { QueryValues } from '@/platform/address'
import type { createRefreshHistory } from '@/view-modules/feed/refresh-history'
import type { HomeRow } from '@/view-modules/feed/rows'
import type { LoadOptions } from './useFeed'
import { dataOrThrow } from './single-reply-list'

interface FreshPagesOptions<Cursor> {
  /**
   * Remembers which rows the user has seen, so that a refresh shows others. It is kept when the list is created
   * again.
   */
  history: ReturnType<typeof createRefreshHistory<Cursor>>
  /** Loads one page. `cursor` is undefined for the first page. */
  fetch: (cursor: Cursor | undefined, fields: QueryValues, kind: LoadOptions['kind']) => Promise<ApiReply>
  /** Returns the rows of a reply, without those that are already in `existingRows`. */
  rowsIn: (data: any, existingRows?: HomeRow[]) => HomeRow[]
  nextCursorIn: (data: any, requestedCursor?: Cursor) => Cursor | undefined
  /**
   * `refresh_applied`: whether the service has chosen rows that the user has not seen yet. If not, the app moves
   * unseen rows to the top. `hasMore`: whether more pages follow.
   */
  refreshStateIn: (data: any) => { refresh_applied?: boolean; hasMore: boolean }
  idOf: (row: HomeRow) => string
  onShown?: (data: any, kind: LoadOptions['kind']) => void
}

/** A list of the feed that loads page by page, and shows other rows after each refresh. */
export function useFreshPages<Cursor>(options: FreshPagesOptions<Cursor>) {
  const { history, fetch, rowsIn, nextCursorIn, refreshStateIn, idOf, onShown } = options
  const rows = shallowRef<HomeRow[]>([])
  const nextCursor = shallowRef<Cursor>()

  async function load({ kind, seed, isCurrent }: LoadOptions) {
    const isMore = kind === 'more'
    const isRefresh = kind === 'refresh'
    const previousIds = isRefresh ? rows.value.map(idOf) : []
    const cursor = isMore ? nextCursor.value : undefined
    const firstReply = fetch(cursor, isMore ? {} : history.refreshParams(seed, previousIds), kind)
    const { reply, from: replyCursor = cursor } = isRefresh
      ? await history.pageOnIfIgnored(firstReply, {
          inspect: ({ data }, requestedCursor) => ({
            hasSkippedSeen: refreshStateIn(data).refresh_applied,
            ids: rowsIn(data).map(idOf),
            nextCursor: refreshStateIn(data).hasMore ? nextCursorIn(data, requestedCursor) : undefined,
          }),
          async fetchPage(requestedCursor) {
            const reply = await fetch(requestedCursor, { refresh_seed: seed }, kind)
            dataOrThrow(reply)
            return reply
          },
          isCurrent,
        })
      : { reply: await firstReply }
    const data = dataOrThrow(reply)
    const existingRows = isMore ? rows.value : []
    const newRows = rowsIn(data, existingRows)

    return () => {
      const sortedRows = isRefresh
        ? history.sortRefreshed(newRows, idOf, refreshStateIn(data), previousIds[0])
        : newRows
      const ids = sortedRows.map(idOf)
      if (!isMore) history.rememberLead(ids[0])
      history.rememberSeen(ids)
      rows.value = [...existingRows, ...sortedRows]
      nextCursor.value = nextCursorIn(data, replyCursor)
      onShown?.(data, kind)
    }
  }

  return { rows, nextCursor, load }
}
