import { shallowRef } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import type { QueryValues } from '@/platform/address'
import type { createRefreshHistory } from '@/view-modules/feed/refresh-history'
import type { HomeRow } from '@/view-modules/feed/rows'
import type { Load } from './useFeed'
import { wholeDataOf } from './whole-list'

interface FreshPagesOptions<Cursor> {
  /** Outlives the list. */
  history: ReturnType<typeof createRefreshHistory<Cursor>>
  /** Without a cursor the first page. */
  fetch: (cursor: Cursor | undefined, fields: QueryValues, kind: Load['kind']) => Promise<ApiReply>
  /** The rows in a reply's data that are not among the known ones. */
  rowsIn: (data: any, known?: HomeRow[]) => HomeRow[]
  nextOf: (data: any, asked?: Cursor) => Cursor | undefined
  /** Whether the service has put the unseen rows first, and whether rows follow. */
  stateOf: (data: any) => { refresh_applied?: boolean; goesOn: boolean }
  idOf: (row: HomeRow) => string
  onShown?: (data: any, kind: Load['kind']) => void
}

/** A list of a feed that goes on page by page, and that shows something new each time it is refreshed. */
export function useFreshPages<Cursor>(options: FreshPagesOptions<Cursor>) {
  const { history, fetch, rowsIn, nextOf, stateOf, idOf, onShown } = options
  const rows = shallowRef<HomeRow[]>([])
  const next = shallowRef<Cursor>()

  async function ask({ kind, seed, isCurrent }: Load) {
    const isMore = kind === 'more'
    const isRefresh = kind === 'refresh'
    const loaded = isRefresh ? rows.value.map(idOf) : []
    const cursor = isMore ? next.value : undefined
    const first = fetch(cursor, isMore ? {} : history.refreshParams(seed, loaded), kind)
    const { reply, from = cursor } = isRefresh
      ? await history.pageOnIfIgnored(first, {
          inspect: ({ data }, asked) => ({
            applied: stateOf(data).refresh_applied,
            ids: rowsIn(data).map(idOf),
            next: stateOf(data).goesOn ? nextOf(data, asked) : undefined,
          }),
          async fetchPage(asked) {
            const reply = await fetch(asked, { refresh_seed: seed }, kind)
            wholeDataOf(reply)
            return reply
          },
          isCurrent,
        })
      : { reply: await first }
    const data = wholeDataOf(reply)
    const known = isMore ? rows.value : []
    const added = rowsIn(data, known)

    return () => {
      const fresh = isRefresh ? history.sortRefreshed(added, idOf, stateOf(data), loaded[0]) : added
      const ids = fresh.map(idOf)
      if (!isMore) history.rememberLead(ids[0])
      history.rememberSeen(ids)
      rows.value = [...known, ...fresh]
      next.value = nextOf(data, from)
      onShown?.(data, kind)
    }
  }

  return { rows, next, ask }
}
