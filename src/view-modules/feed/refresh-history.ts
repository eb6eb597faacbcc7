import { firstOfEach } from './supplements'

const mostSeen = 64
const mostLeads = 12

export const newRefreshSeed = () => `${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`

interface Refreshable {
  code?: unknown
}

interface PagingOn<Reply, Cursor> {
  /** What a reply holds; `from` is the cursor that it was asked with, none for the first page. */
  inspect: (reply: Reply, from?: Cursor) => { applied?: boolean; ids: string[]; next?: Cursor }
  fetchPage: (cursor: Cursor) => Promise<Reply>
  isCurrent: () => boolean
}

/**
 * What a reader has seen of one list, so that pulling it down brings something else: the service is told, and where it
 * takes no notice, the rows are put into another order or the next page is shown.
 */
export function createRefreshHistory<Cursor>() {
  /** Ids, the latest first. */
  let refreshSeen: string[] = []
  /** Ids of the rows that have stood at the top. */
  let refreshLeads: string[] = []
  let pageOnCursor: Cursor | undefined

  const isSeen = (id: string) => refreshSeen.includes(id)
  function rememberSeen(ids: string[]) {
    refreshSeen = firstOfEach([...ids, ...refreshSeen], mostSeen)
  }

  /** Puts a row first that has not led lately, then the unseen ones. */
  function pickRefreshLead<Row>(rows: Row[], idOf: (row: Row) => string, previousLead?: string): Row[] {
    if (rows.length < 2) return rows
    const unseen = rows.filter((row) => !isSeen(idOf(row)))
    const candidates = (unseen.length ? unseen : rows).slice(0, 6)
    const leads = previousLead === undefined ? refreshLeads : [previousLead, ...refreshLeads]
    const sinceLed = (row: Row) => {
      const place = leads.lastIndexOf(idOf(row))
      return place < 0 ? Infinity : place
    }
    const lead = candidates.reduce((best, row) => (sinceLed(row) > sinceLed(best) ? row : best))
    const others = rows.filter((row) => row !== lead)
    return [lead, ...others.filter((row) => !isSeen(idOf(row))), ...others.filter((row) => isSeen(idOf(row)))]
  }

  return {
    rememberSeen,

    /** The rows of a refreshed list: as they came, unless the service took no notice or has nothing new left. */
    sortRefreshed<Row>(
      rows: Row[],
      idOf: (row: Row) => string,
      { refresh_applied, goesOn }: { refresh_applied?: boolean; goesOn: boolean },
      previousLead?: string,
    ): Row[] {
      const isExhausted = !goesOn && rows.every((row) => isSeen(idOf(row)))
      return refresh_applied && !isExhausted ? rows : pickRefreshLead(rows, idOf, previousLead)
    },

    rememberLead(id?: string) {
      if (id !== undefined) refreshLeads = firstOfEach([id, ...refreshLeads], mostLeads)
    },

    /** The fields that tell the service what was seen, the rows on the screen included. */
    refreshParams(seed: string, loaded: string[] = []) {
      rememberSeen(loaded)
      return {
        refresh_seed: seed,
        refresh_seen: refreshSeen.join(','),
        refresh_leads: refreshLeads.join(','),
      }
    },

    /** The reply to apply, and the cursor that it was asked with unless it is the first page. */
    async pageOnIfIgnored<Reply extends Refreshable>(
      firstRequest: Promise<Reply>,
      { inspect, fetchPage, isCurrent }: PagingOn<Reply, Cursor>,
    ): Promise<{ reply: Reply; from?: Cursor }> {
      const reply = await firstRequest
      if (!isCurrent() || Number(reply.code) !== 200) return { reply }
      const { applied, ids, next } = inspect(reply)
      if (applied || !ids.every(isSeen) || !next) return { reply }

      const from = pageOnCursor ?? next
      const second = await fetchPage(from).catch(() => undefined)
      if (!second || !isCurrent() || Number(second.code) !== 200) return { reply }
      const found = inspect(second, from)
      pageOnCursor = found.next
      return found.ids.length ? { reply: second, from } : { reply }
    },

    forget() {
      refreshSeen = []
      refreshLeads = []
      pageOnCursor = undefined
    },
  }
}
