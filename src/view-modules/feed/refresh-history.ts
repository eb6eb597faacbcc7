import { uniqueValues } from './supplements'

const maxSeen = 64
const maxLeads = 12

export const newRefreshSeed = () => `${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`

interface Refreshable {
  code?: unknown
}

interface NextPageOptions<Reply, Cursor> {
  /**
   * Returns what a reply contains. `from` is the cursor that was sent to request this page of the list, or undefined
   * for the first page. The app also sends the ids of the rows that the reader has seen: `applied` says whether the
   * service has used them.
   */
  inspect: (reply: Reply, from?: Cursor) => { applied?: boolean; ids: string[]; nextCursor?: Cursor }
  fetchPage: (cursor: Cursor) => Promise<Reply>
  isCurrent: () => boolean
}

/**
 * Remembers what a reader has seen of a list, so that a refresh shows something new. The service receives the ids of
 * the seen rows. If it ignores them, the app sorts the rows in another way, or shows the next page.
 */
export function createRefreshHistory<Cursor>() {
  /** The ids of the rows that the reader has seen, the latest first. */
  let seenIds: string[] = []
  /** The ids of the rows that were at the top of the list after the last refreshes, the most recent one first. */
  let leadIds: string[] = []
  let nextCursor: Cursor | undefined

  const isSeen = (id: string) => seenIds.includes(id)
  function rememberSeen(ids: string[]) {
    seenIds = uniqueValues([...ids, ...seenIds], maxSeen)
  }

  /**
   * Puts another row at the top, so that the refreshed list looks new. Of the first unseen rows, this is one that was
   * never at the top. If all of them were, it is the one that was there longest ago. The remaining unseen rows
   * follow, then the seen ones.
   */
  function sortWithNewLead<Row>(rows: Row[], idOf: (row: Row) => string, previousLead?: string): Row[] {
    if (rows.length < 2) return rows
    const unseen = rows.filter((row) => !isSeen(idOf(row)))
    const candidates = (unseen.length ? unseen : rows).slice(0, 6)
    const leads = previousLead === undefined ? leadIds : [previousLead, ...leadIds]
    const refreshesSinceLead = (row: Row) => {
      const place = leads.lastIndexOf(idOf(row))
      return place < 0 ? Infinity : place
    }
    const lead = candidates.reduce((best, row) =>
      refreshesSinceLead(row) > refreshesSinceLead(best) ? row : best,
    )
    const others = rows.filter((row) => row !== lead)
    return [lead, ...others.filter((row) => !isSeen(idOf(row))), ...others.filter((row) => isSeen(idOf(row)))]
  }

  return {
    rememberSeen,

    /**
     * Returns the rows of a refreshed list in the order in which to show them. Usually this is the order of the
     * service. If the service has ignored which rows the reader has seen, or has no unseen rows left, the rows are
     * sorted here, so that the list begins with a different row than before.
     */
    sortRefreshed<Row>(
      rows: Row[],
      idOf: (row: Row) => string,
      { refresh_applied, hasMore }: { refresh_applied?: boolean; hasMore: boolean },
      previousLead?: string,
    ): Row[] {
      const isExhausted = !hasMore && rows.every((row) => isSeen(idOf(row)))
      return refresh_applied && !isExhausted ? rows : sortWithNewLead(rows, idOf, previousLead)
    },

    rememberLead(id?: string) {
      if (id !== undefined) leadIds = uniqueValues([id, ...leadIds], maxLeads)
    },

    /**
     * Returns the fields that tell the service what the reader has seen. `loaded` are the ids of the rows on the
     * screen.
     */
    refreshParams(seed: string, loaded: string[] = []) {
      rememberSeen(loaded)
      return {
        refresh_seed: seed,
        refresh_seen: seenIds.join(','),
        refresh_leads: leadIds.join(','),
      }
    },

    /**
     * Returns the reply to show after a refresh. The app has sent the ids of the rows that the reader has seen, but
     * the service may ignore them and send only seen rows. Then the next page is loaded and returned instead, and
     * `from` is the cursor of that page.
     */
    async nextPageIfIgnored<Reply extends Refreshable>(
      firstRequest: Promise<Reply>,
      { inspect, fetchPage, isCurrent }: NextPageOptions<Reply, Cursor>,
    ): Promise<{ reply: Reply; from?: Cursor }> {
      const reply = await firstRequest
      if (!isCurrent() || Number(reply.code) !== 200) return { reply }
      const { applied, ids, nextCursor: next } = inspect(reply)
      if (applied || !ids.every(isSeen) || !next) return { reply }

      const from = nextCursor ?? next
      const second = await fetchPage(from).catch(() => undefined)
      if (!second || !isCurrent() || Number(second.code) !== 200) return { reply }
      const secondPage = inspect(second, from)
      nextCursor = secondPage.nextCursor
      return secondPage.ids.length ? { reply: second, from } : { reply }
    },

    forget() {
      seenIds = []
      leadIds = []
      nextCursor = undefined
    },
  }
}
