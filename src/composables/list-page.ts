import { hasTold } from '@/api/answers'
import { findList, findRows, numberIn, replyText, rowsIn } from '@/api/replies'
import { isRecord } from '@/platform/json'

type Row = Record<string, any>

export interface PageOfRows<T> {
  rows: T[]
  /** What the rows came in, with whatever stands beside them. */
  data: Row
  /** Undefined where the reply does not say it. */
  hasMore?: boolean
  total?: number
  totalPages?: number
  /** Empty at the end. */
  nextCursor: string
}

/** Reads a page of a list in every form in which the service sends one; throws when it refuses. */
export function readListPage<T = any>(
  reply: any,
  /** Picks rows that may go by a name of their own. */
  pick: (data: any) => T[] | undefined = () => undefined,
): PageOfRows<T> {
  if (!hasTold(reply)) throw new Error(replyText(reply, ''))

  // The rows lie in the innermost `data`; what is said about them may stand there or further out.
  const levels: any[] = [reply]
  while (!findRows(levels[0]) && typeof levels[0].data === 'object' && levels[0].data)
    levels.unshift(levels[0].data)
  const records = levels.filter(isRecord)
  const places = records.flatMap((record) => [record, record.pagination].filter(isRecord))
  const said = (...names: string[]) =>
    places
      .flatMap((place) => names.map((name) => place[name]))
      .find((value) => ![undefined, null, ''].includes(value))
  const count = (name: string) => (said(name) === undefined ? undefined : numberIn(said(name)))

  const more = said('has_more', 'hasMore')
  const rows = findList<T>(pick(levels[0])) ?? rowsIn<T>(levels[0])
  const total = count('total')
  return {
    rows,
    data: records[0] ?? {},
    hasMore: more === undefined ? undefined : !['0', 'false'].includes(more) && Boolean(more),
    // None beside rows means that nobody has counted them.
    total: rows.length ? total || undefined : total,
    totalPages: count('total_pages'),
    nextCursor: String(said('next_cursor') || ''),
  }
}
