/** The service sends the same id as a number or as text. Compare ids with `isSameId`. */
export type Id = number | string

/**
 * The body of every reply. Some calls send `success` instead of `code`, and some send their data next to `data`
 * instead of in it. `T` is the type of `data`. It can be left out if only success matters.
 */
export interface ApiReply<T = any> {
  /** 200 is success; any other value is a refusal. */
  code?: number
  success?: boolean
  msg?: string
  message?: string
  data?: T
  /**
   * Contains the HTTP status. Set by `postPaidCall`, and if `outcomeOf` has turned the error of a failed call into a
   * reply.
   */
  response?: ApiError['response']
  [field: string]: unknown
}

/** The error with which a failed call rejects. If nothing was sent, only `message` is set. */
export interface ApiError {
  message: string
  msg?: string
  /**
   * The code in the reply, or the HTTP status if the reply contains no code. If no reply arrived, the code is
   * negative, such as -2 for a timeout.
   */
  code?: number | string
  /** The reply to the failed request. Its `data` can be missing, or it can be the text of an error page. */
  response?: { status: number; data?: any }
  isNetworkError?: boolean
  /** Whether the request was sent, but the service has not replied. The request may have succeeded all the same. */
  isReplyLost?: boolean
  /**
   * If true, the request is not repeated automatically, because a retry cannot succeed. Nothing sets this at present.
   */
  isBackendError?: boolean
  [field: string]: unknown
}

/** A page of a list that is loaded by page number. The calls differ in which of these fields they use. */
export interface ListPage<T> {
  list?: T[]
  items?: T[]
  total?: number
  has_more?: boolean
  hasMore?: boolean
  pagination?: { page: number; page_size: number; total: number; total_pages: number }
}

/** A page of a list that is loaded by cursor. To get the next page, send `next_cursor`. */
export interface CursorPage<T> {
  items?: T[]
  entries?: T[]
  next_cursor?: string | null
}

/**
 * Selects a page of a list. The first page has the number 1. Some calls need `PageLimitQuery` instead, where the page
 * size has another name.
 */
export interface PageSizeQuery {
  page: number
  page_size: number
}
export interface PageLimitQuery {
  page: number
  limit: number
}

/** The reply after the user has tapped a like or favourite button. Each tap switches the state on or off. */
export interface ToggleReply {
  is_liked?: boolean | number
  like_count?: number
  /**
   * Whether the world, story or other content is now one of the user's favourites. Some replies name this field
   * `is_favorited`.
   */
  is_favorite?: boolean | number
  is_favorited?: boolean | number
  favorite_count?: number
  heat?: number | string
}
