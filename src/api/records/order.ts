import type { OrderType } from './coupon'
import type { Id } from './reply'

export type GoodsType = OrderType | 'chirp'

/** A package that users can buy: credits, a membership, both, or 啾币 (coins for gifts). */
export interface WelfarePackage {
  id: Id
  name: string
  /** The name of a package of 啾币. The service sends it in this field instead of `name`. */
  title?: string
  description?: string
  badge?: string
  badge_color?: string
  /** The price in yuan. For packages of 啾币, the app calculates it from `price_cents`. */
  price: number | string
  original_price?: number | string
  vip_days?: number | string
  /** The days of membership, if `vip_days` is missing. */
  days?: number | string
  /** The credits in the package. If the field is missing, `words` is used. */
  word_count?: number | string
  words?: number | string
  /** The number of coins in a 啾币 package. Other packages do not have this field. */
  coins?: number
  /** The price of a package of 啾币 in fen. Other packages only have a `price`. */
  price_cents?: number
}

/** An order of a package. The fields depend on how far the payment has come. */
export interface PaymentOrder {
  order_no?: string
  /** The payment data that the app passes to Alipay. */
  pay_info?: unknown
  /** The web page on which an order of 啾币 can be paid. For other orders, it is in `pay_url`. */
  payment_url?: string
  pay_url?: string
  /** The price in yuan after the discount of the coupon. */
  final_amount?: number | string
  /** The number of seconds that are left to pay an order of 啾币. */
  expires_in?: number
  /** 1 if the order is paid. For orders of 啾币, the status is "pending" or "paid". */
  status?: number | string
  coins?: number
}

/** A banner for an event or an offer, on the page where users buy packages. */
export interface EventBanner {
  title?: string
  /** The text below the title. If it is empty, `desc` is used. */
  subtitle?: string
  desc?: string
  btn_text?: string
  image_url?: string
  /** The address that the banner opens. The service sends it in this field or in one of the next two. */
  link_url?: string
  url?: string
  jump_url?: string
}
