import { hasRequestedData } from '@/api/outcomes'
import { parseList, findRows, numberOrZero, replyText, rowsOrEmpty } from '@/api/replies'
import { isRecord } from '@/platform/json'

type Row = Record<string, any>

export interface ParsedListPage<T> {
  rows: T[]
  /**
   * The object in the service's reply that contains the list of rows. It may have other fields too, such as `total`.
   */
  data: Row
  /** Undefined if the reply does not say whether more rows follow. */
  hasMore?: boolean
  total?: number
  totalPages?: number
  /** Empty on the last page. */
  nextCursor: string
}

/** Reads one page of a list from a reply, whichever format the service uses. Throws if the service refuses. */
export function readListPage<T = any>(
  reply: any,
  /** Reads the rows from the reply. Only needed if the field that contains them has an unusual name. */
  readRows: (data: any) => T[] | undefined = () => undefined,
): ParsedListPage<T> {
  if (!hasRequestedData(reply)) throw new Error(replyText(reply, ''))

  // The rows may be nested in several `data` fields, such as `reply.data.data`, so follow these fields until the rows
  // are found. Fields such as `total` may be at any of these levels.
  const levels: any[] = [reply]
  while (!findRows(levels[0]) && typeof levels[0].data === 'object' && levels[0].data)
    levels.unshift(levels[0].data)
  const records = levels.filter(isRecord)
  const sources = records.flatMap((record) => [record, record.pagination].filter(isRecord))
  const findField = (...names: string[]) =>
    sources
      .flatMap((source) => names.map((name) => source[name]))
      .find((value) => ![undefined, null, ''].includes(value))
  const findCount = (name: string) =>
    findField(name) === undefined ? undefined : numberOrZero(findField(name))

  const hasMore = findField('has_more', 'hasMore')
  const rows = parseList<T>(readRows(levels[0])) ?? rowsOrEmpty<T>(levels[0])
  const total = findCount('total')
  return {
    rows,
    data: records[0] ?? {},
    hasMore: hasMore === undefined ? undefined : !['0', 'false'].includes(hasMore) && Boolean(hasMore),
    // If the service has not counted the rows, it sends a total of 0 although there are rows. The total is then
    // unknown.
    total: rows.length ? total || undefined : total,
    totalPages: findCount('total_pages'),
    nextCursor: String(findField('next_cursor') || ''),
  }
}
