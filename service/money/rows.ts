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
    /** Its holder has proved who they are. */
    is_verified: boolean
  }
export type WithdrawalRow = WithdrawalRecord & Owned
export type PurchaseRow = PurchaseRecord & Owned
export type WordLogRow = WordLogEntry & Owned
export type ChirpRow = ChirpLedgerEntry & Owned

/** What can be spent, and what is held back until something is settled. */
export interface ChirpBalance {
  available: number
  frozen: number
}

export interface OrderRow {
  order_no: string
  user_id: number
  type: GoodsType
  goods: WelfarePackage
  /** Yuan, after the coupon. */
  amount: number
  coupon?: CouponRow
  status: 'pending' | 'paid' | 'closed'
  /** Milliseconds since the epoch. */
  expires_at: number
  /** What Alipay is handed: it takes nothing else for this order. */
  pay_info: string
  /** How the order stands among its owner's purchases. */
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
  /** Epoch seconds. */
  valid_end: number
}

export interface RedeemCode {
  type: 'vip' | 'word' | 'chirp'
  /** Days, words or 啾币. */
  amount: number
  used?: boolean
}

export interface CheckIn {
  /** Days in a row, and the last of them. */
  streak: number
  last: string
}
