import type { OrderType } from './coupon'
import type { Id } from './reply'

export type GoodsType = OrderType | 'chirp'

/** What is sold in the welfare centre. */
export interface WelfarePackage {
  id: Id
  name: string
  /** What the service calls the name of a 啾币 package. */
  title?: string
  description?: string
  badge?: string
  badge_color?: string
  /** Yuan; for 啾币 with two decimals. */
  price: number | string
  original_price?: number | string
  vip_days?: number | string
  days?: number | string
  word_count?: number | string
  words?: number | string
  /** 啾币 only; the price is in fen. */
  coins?: number
  price_cents?: number
}

/** An order as far as the service has said. */
export interface PaymentOrder {
  order_no?: string
  /** What Alipay is handed. */
  pay_info?: unknown
  /** A web page that takes the payment: `payment_url` of a 啾币 order, `pay_url` of the others. */
  payment_url?: string
  pay_url?: string
  /** Yuan, after the coupon. */
  final_amount?: number | string
  /** Seconds for which a 啾币 order can still be paid. */
  expires_in?: number
  /** 1 is paid; for 啾币 "pending" or "paid". */
  status?: number | string
  coins?: number
}

/** An event or an offer in the welfare centre. */
export interface MemberBanner {
  title?: string
  /** The first filled one counts, and so with its links. */
  subtitle?: string
  desc?: string
  btn_text?: string
  image_url?: string
  link_url?: string
  url?: string
  jump_url?: string
}
