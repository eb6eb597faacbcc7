import type { OrderType, UserCoupon } from '../../src/api/records/coupon.ts'
import type { GoodsType, WelfarePackage } from '../../src/api/records/order.ts'
import type {
  BankCard,
  ChirpLedgerEntry,
  PurchaseRecord,
  WithdrawalRecord,
  WordLogEntry,
} from '../../src/api/records/wallet.ts'

export interface Owned {
  id: number
  user_id: number
}

export type BankCardRow = BankCard &
  Owned & {
    /** Whether the card's holder has proved their identity. Without that, no money can be withdrawn to the card. */
    is_verified: boolean
  }
export type WithdrawalRow = WithdrawalRecord & Owned
export type PurchaseRow = PurchaseRecord & Owned
export type WordLogRow = WordLogEntry & Owned
export type ChirpRow = ChirpLedgerEntry & Owned

/** The 啾币 (coins for gifts and bounties) of a user. Frozen ones are reserved for bounties that were not paid yet. */
export interface ChirpBalance {
  available: number
  frozen: number
}

export interface OrderRow {
  order_no: string
  user_id: number
  type: GoodsType
  goods: WelfarePackage
  /** The price in yuan, after the coupon. */
  amount: number
  coupon?: CouponRow
  status: 'pending' | 'paid' | 'closed'
  /** Unix time in milliseconds. */
  expires_at: number
  /** The order string that the app passes to Alipay. */
  pay_info: string
  /** The entry for this order in the user's list of purchases. */
  purchase: PurchaseRow
}

export interface CouponRow extends UserCoupon {
  id: number
  user_id: number
  type: 'percent' | 'amount'
  value: number
  status: 'unused' | 'locked' | 'used'
  applicable_scope: OrderType | 'all'
  min_order_amount: number
  /** Unix time in seconds. */
  valid_end: number
}

export interface RedeemCode {
  type: 'vip' | 'word' | 'chirp'
  /** What the user gets for the code: a number of credits, of 啾币, or of days of membership. */
  amount: number
  used?: boolean
}

export interface CheckIn {
  /**
   * How many days in a row the user has checked in for the daily reward. `last` is the time of the latest check-in.
   */
  streak: number
  last: string
}
