import type { Store } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import type { UserRow } from '../users/rows.ts'
import type { CouponRow } from './rows.ts'

export const couponsOf = (store: Store, user: UserRow) =>
  rowsOf(store.coupons).filter((coupon) => coupon.user_id === user.id)

/** Those that an order of this kind may take. An amount of 0 asks for those of every price. */
export const usableCoupons = (store: Store, user: UserRow, type: string, amount: number) =>
  couponsOf(store, user).filter(
    (coupon) =>
      coupon.status !== 'used' &&
      coupon.valid_end * 1000 > Date.now() &&
      ['all', type].includes(coupon.applicable_scope) &&
      (!amount || coupon.min_order_amount <= amount),
  )

/** To the fen, and never below nothing. */
export const priceWith = ({ type, value }: CouponRow, price: number) =>
  Math.max(Math.round((type === 'percent' ? price * value : price - value) * 100) / 100, 0)
