import { firstUniqueValues } from './supplements'

const maxSeen = 64
const maxTopRowIds = 12

export const newRefreshSeed = () => `${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`

interface Refreshable {
  code?: unknown
}

interface NextPageOptions<Reply, Cursor> {
  /**
   * Returns the ids of the rows in a reply, and the cursor of the next page. `from` is the cursor that was sent to
   * request this page, or undefined for the first page.
   *
   * `hasSkippedSeen` is true if the service has taken into account which rows the reader has already seen.
   */
  inspect: (reply: Reply, from?: Cursor) => { hasSkippedSeen?: boolean; ids: string[]; nextCursor?: Cursor }
  fetchPage: (cursor: Cursor) => Promise<Reply>
  isCurrent: () => boolean
}

/**
 * Remembers what a reader has seen of a list, so that a refresh shows something new. The service receives the ids of
 * the seen rows. If it ignores them, the app sorts the rows in another way, or shows the next page.
 */
export function createRefreshHistory<Cursor>() {
  /** The ids of the rows that the reader has seen, the latest first. */
  let refreshSeen: string[] = []
  /** The ids of the rows that were at the top of the list after the last refreshes, the most recent one first. */
  let refreshLeads: string[] = []
  let nextCursor: Cursor | undefined

  const isSeen = (id: string) => refreshSeen.includes(id)
  function rememberSeen(ids: string[]) {
    refreshSeen = firstUniqueValues([...ids, ...refreshSeen], maxSeen)
  }

  /**
   * Puts a different row at the top, so that the refreshed list looks new. The other unseen rows follow, then the
   * seen ones.
   *
   * The top row is chosen from the first six unseen rows, or from the first six rows if all were seen. Rows that were
   * never at the top are preferred, then the row that was there longest ago.
   */
  function pickRefreshLead<Row>(rows: Row[], idOf: (row: Row) => string, previousTopId?: string): Row[] {
    if (rows.length < 2) return rows
    const unseen = rows.filter((row) => !isSeen(idOf(row)))
    const candidates = (unseen.length ? unseen : rows).slice(0, 6)
    const topIds = previousTopId === undefined ? refreshLeads : [previousTopId, ...refreshLeads]
    const refreshesSinceTop = (row: Row) => {
      const place = topIds.lastIndexOf(idOf(row))
      return place < 0 ? Infinity : place
    }
    const topRow = candidates.reduce((best, row) =>
      refreshesSinceTop(row) > refreshesSinceTop(best) ? row : best,
    )
    const others = rows.filter((row) => row !== topRow)
    return [
      topRow,
      ...others.filter((row) => !isSeen(idOf(row))),
      ...others.filter((row) => isSeen(idOf(row))),
    ]
  }

  return {
    rememberSeen,

    /**
     * Returns the rows of a refreshed list in the order in which to show them. If the service has chosen rows that
     * are new to the reader, their order is kept. Otherwise the list would look the same as before, so a row other
     * than `previousTopId` is moved to the top.
     */
    sortRefreshed<Row>(
      rows: Row[],
      idOf: (row: Row) => string,
      { refresh_applied, hasMore }: { refresh_applied?: boolean; hasMore: boolean },
      previousTopId?: string,
    ): Row[] {
      const isExhausted = !hasMore && rows.every((row) => isSeen(idOf(row)))
      return refresh_applied && !isExhausted ? rows : pickRefreshLead(rows, idOf, previousTopId)
    },

    rememberLead(id?: string) {
      if (id !== undefined) refreshLeads = firstUniqueValues([id, ...refreshLeads], maxTopRowIds)
    },

    /**
     * Returns the fields that tell the service what the reader has seen. `loaded` are the ids of the rows on the
     * screen.
     */
    refreshParams(seed: string, loaded: string[] = []) {
      rememberSeen(loaded)
      return {
        refresh_seed: seed,
        refresh_seen: refreshSeen.join(','),
        refresh_leads: refreshLeads.join(','),
      }
    },

    /**
     * Returns the reply to show after a refresh, which should bring rows that the reader has not seen. If the service
     * does not support this and sends only seen rows, the next page is loaded and returned instead. `from` is then
     * the cursor of that page.
     */
    async pageOnIfIgnored<Reply extends Refreshable>(
      firstRequest: Promise<Reply>,
      { inspect, fetchPage, isCurrent }: NextPageOptions<Reply, Cursor>,
    ): Promise<{ reply: Reply; from?: Cursor }> {
      const reply = await firstRequest
      if (!isCurrent() || Number(reply.code) !== 200) return { reply }
      const { hasSkippedSeen, ids, nextCursor: next } = inspect(reply)
      if (hasSkippedSeen || !ids.every(isSeen) || !next) return { reply }

      const from = nextCursor ?? next
      const second = await fetchPage(from).catch(() => undefined)
      if (!second || !isCurrent() || Number(second.code) !== 200) return { reply }
      const secondPage = inspect(second, from)
      nextCursor = secondPage.nextCursor
      return secondPage.ids.length ? { reply: second, from } : { reply }
    },

    forget() {
      refreshSeen = []
      refreshLeads = []
      nextCursor = undefined
    },
  }
}
