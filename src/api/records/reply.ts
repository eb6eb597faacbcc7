/** The service sends ids as numbers or as text: compare them as text. */
export type Id = number | string

/**
 * The body of every reply. Some calls answer `success` in place of `code`, with results beside `data`. Any will do for
 * who reads the verdict alone.
 */
export interface ApiReply<T = any> {
  /** 200 is success; any other value is a refusal. */
  code?: number
  success?: boolean
  msg?: string
  message?: string
  data?: T
  /** Of a failure that is read like a reply: see `outcomeOf`. */
  response?: ApiError['response']
  [field: string]: unknown
}

/** What a failed call rejects with. Errors raised before anything was sent carry only `message`. */
export interface ApiError {
  message: string
  msg?: string
  /** The reply's own code, else the HTTP status; of a failure without a reply the platform's code. */
  code?: number | string
  /** Also an error page, or nothing. */
  response?: { status: number; data?: any }
  isNetworkError?: boolean
  /** It was sent, and the service has not answered: see `isReplyLost`. */
  isReplyLost?: boolean
  /** Marks a failure that no retry can mend. */
  isBackendError?: boolean
  [field: string]: unknown
}

/** A list that pages by number. Which of the fields a reply carries differs from call to call. */
export interface ListPage<T> {
  list?: T[]
  items?: T[]
  total?: number
  has_more?: boolean
  hasMore?: boolean
  pagination?: { page: number; page_size: number; total: number; total_pages: number }
}

/** A list that goes on where its last page has ended. */
export interface CursorPage<T> {
  items?: T[]
  entries?: T[]
  next_cursor?: string | null
}

/** Which page of a list is asked for, from 1. Calls differ in the name for its rows. */
export interface PageSizeQuery {
  page: number
  page_size: number
}
export interface PageLimitQuery {
  page: number
  limit: number
}

/** How something stands that each request turns around, such as a like. */
export interface ToggleReply {
  is_liked?: boolean | number
  like_count?: number
  /** Either tells whether it is kept. */
  is_favorite?: boolean | number
  is_favorited?: boolean | number
  favorite_count?: number
  heat?: number | string
}
