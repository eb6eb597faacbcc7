import type { createStore } from '../store.ts'
import type { UserRow } from '../users/rows.ts'

export type Store = ReturnType<typeof createStore>

/** One request as the endpoints see it. */
export interface Call {
  store: Store
  user: UserRow
  query: Record<string, string>
  /** Fields of a JSON, form or multipart body; files are `File`s. */
  body: Record<string, any>
  /** The body as it arrived; empty for multipart. */
  text: string
  origin: string
  /** The login token, empty without one. */
  token: string
  /** Steered from outside: a stream breaks off after so many events, a download after so many parts. */
  cutAfter?: number
  /** Takes the price from the balance: once, when the request has delivered. */
  charge?: () => void
}

export type OpenCall = Omit<Call, 'user'> & { user?: UserRow }

/** A record goes out as JSON, a `Response` as it is. */
type Handler = { (call: Call): unknown; open?: true }

/** What one endpoint file answers, by action. */
export type Endpoint = Record<string, Handler>

/** Marks a handler that needs no login. */
export const open = (answer: (call: OpenCall) => unknown): Handler =>
  Object.assign((call: Call) => answer(call), { open: true as const })

/** Thrown by a handler: the reply says no, and why. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 400,
    /** The HTTP status: most refusals are ordinary replies. */
    readonly status = 200,
    readonly data?: unknown,
  ) {
    super(message)
  }
}

/** Text that a user has typed into a required field. */
export function required(value: unknown, message: string) {
  const text = String(value ?? '')
  if (!text.trim()) throw new Refusal(message)
  return text
}

export const ok = (data?: unknown, msg = '操作成功') => ({ code: 200, msg, data })

/** One page of a list, with every way of telling that there is more. */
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

/** One page of a list that goes on behind a cursor, which is empty at the end. */
export function cursorPageOf<Row>(rows: Row[], { before }: Record<string, string>, size = 12) {
  const start = Number(before) || 0
  const end = start + size
  return { items: rows.slice(start, end), next_cursor: end < rows.length ? String(end) : '' }
}

/**
 * One page of a list that shows its reader something new with each refresh: what was seen comes last. The cursor
 * carries that order on to the pages that follow.
 */
export function freshPageOf<Row>(
  rows: Row[],
  { before, seen = '' }: { before?: string; seen?: string },
  idOf: (row: Row) => string | number,
  size = 12,
) {
  const [start = '0', known = seen] = before?.split('~') ?? []
  const isSeen = (row: Row) => known.split(',').includes(String(idOf(row)))
  const ordered = [...rows.filter((row) => !isSeen(row)), ...rows.filter(isSeen)]
  const { items, next_cursor } = cursorPageOf(ordered, { before: start }, size)
  return { items, has_more: Boolean(next_cursor), next_cursor: next_cursor && `${next_cursor}~${known}` }
}
