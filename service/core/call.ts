import type { createStore } from '../store.ts'
import type { UserRow } from '../users/rows.ts'

export type Store = ReturnType<typeof createStore>

/** A request as the endpoints get it: its body is parsed, and the signed-in user is loaded. */
export interface Call {
  store: Store
  user: UserRow
  query: Record<string, string>
  /** The fields of the JSON, form or multipart body. Uploaded files are `File` objects. */
  body: Record<string, any>
  /** The unparsed body, to check that it is the one for which a price was quoted. Empty for multipart requests. */
  text: string
  origin: string
  /** The login token. Empty if the request has none. */
  token: string
  /** Set by tests: a stream breaks off after this many events, a download after this many parts. */
  cutAfter?: number
  /**
   * Deducts the price of the request from the user's credits. The service calls this function after each successful
   * action, and in a stream just before the result is sent. An action calls it earlier if its reply contains the new
   * balance. A second call has no effect.
   */
  charge?: () => void
}

export type OpenCall = Omit<Call, 'user'> & { user?: UserRow }

/** An action of an endpoint. It returns a finished `Response`, or a record that is sent as JSON. */
type Handler = { (call: Call): unknown; needsNoLogin?: true }

/** The actions of one endpoint, such as `novel.php`, by name. */
export type Endpoint = Record<string, Handler>

export const withoutLogin = (answer: (call: OpenCall) => unknown): Handler =>
  Object.assign((call: Call) => answer(call), { needsNoLogin: true as const })

/** Thrown by an action to refuse the request. The app gets `message` as the reason. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 400,
    /** The HTTP status. Most refusals are sent with status 200: the app recognizes them by `code`. */
    readonly status = 200,
    readonly data?: unknown,
  ) {
    super(message)
  }
}

export function required(value: unknown, message: string) {
  const text = String(value ?? '')
  if (!text.trim()) throw new Refusal(message)
  return text
}

export const ok = (data?: unknown, msg = '操作成功') => ({ code: 200, msg, data })

/**
 * Returns one page of a list. To find out whether there are more pages, some lists in the app read `has_more`, and
 * others read `total` or `pagination`. So the reply contains all of these fields.
 */
export function pageOf<Row>(rows: Row[], query: Record<string, string>, size = 20) {
  const page = Math.max(1, Number(query.page) || 1)
  const pageSize = Math.max(1, Number(query.page_size ?? query.pageSize ?? query.limit) || size)
  const list = rows.slice((page - 1) * pageSize, page * pageSize)
  const total = rows.length
  const totalPages = Math.ceil(total / pageSize)
  return {
    list,
    total,
    has_more: page < totalPages,
    pagination: { page, page_size: pageSize, total, total_pages: totalPages },
  }
}

/**
 * Returns one page of a list that uses cursors. The app sends `next_cursor` back as `before` to get the next page. On
 * the last page, `next_cursor` is empty.
 */
export function cursorPageOf<Row>(rows: Row[], { before }: Record<string, string>, size = 12) {
  const start = Number(before) || 0
  const end = start + size
  return { items: rows.slice(start, end), next_cursor: end < rows.length ? String(end) : '' }
}

/**
 * Returns one page of a list in which the rows that the user has already seen come last. The cursor, which the app
 * sends as `before`, contains the ids of these rows, so that all pages keep the same order.
 */
export function freshPageOf<Row>(
  rows: Row[],
  { before, seen = '' }: { before?: string; seen?: string },
  idOf: (row: Row) => string | number,
  size = 12,
) {
  const [start = '0', seenIds = seen] = before?.split('~') ?? []
  const isSeen = (row: Row) => seenIds.split(',').includes(String(idOf(row)))
  const ordered = [...rows.filter((row) => !isSeen(row)), ...rows.filter(isSeen)]
  const { items, next_cursor } = cursorPageOf(ordered, { before: start }, size)
  return { items, has_more: Boolean(next_cursor), next_cursor: next_cursor && `${next_cursor}~${seenIds}` }
}
