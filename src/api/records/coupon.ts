import type { Id } from './reply'

/** What a purchase is: membership and words together, words, or membership. */
export type OrderType = 'combined' | 'word' | 'vip'

export interface UserCoupon {
  id: Id
  title?: string
  /** The service's words for what it takes off and what it is for. */
  discount_text?: string
  scope_text?: string
  /** "percent": `value` is the part of the price that is paid (0.8); else it is what comes off, in yuan. */
  type?: string
  value?: number | string
  /** "locked": an order that has not been paid holds it. It can still be used. */
  status?: string
  /** "all", or the one kind of order it is for. */
  applicable_scope?: string
  /** Yuan. */
  min_order_amount?: number | string
  /** Epoch seconds or milliseconds, as number or text, or a local date text. */
  valid_end?: number | string | null
}
