import type { Id } from './reply'

/** What the user buys: a membership with credits, only credits, or only a membership. */
export type OrderType = 'combined' | 'word' | 'vip'

export interface UserCoupon {
  id: Id
  title?: string
  /** The discount as a text for the user. `scope_text` describes the purchases that the coupon is valid for. */
  discount_text?: string
  scope_text?: string
  /**
   * With "percent", the price is multiplied by `value`: 0.8 means 20% off. With any other type, `value` is the
   * discount in yuan.
   */
  type?: string
  value?: number | string
  /**
   * "unused", "used", "expired" or "locked". A locked coupon belongs to an order that is not paid yet. The user can
   * still choose it for another order.
   */
  status?: string
  /** "all", or the only `OrderType` for which the coupon is valid. */
  applicable_scope?: string
  /** The lowest price for which the coupon is valid, in yuan. */
  min_order_amount?: number | string
  /**
   * When the coupon expires. The service sends a timestamp in seconds or milliseconds (as a number or text), or the
   * text of a local date.
   */
  valid_end?: number | string | null
}
