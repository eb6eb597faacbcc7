import type { Store } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import type { UserRow } from '../users/rows.ts'
import type { CouponRow } from './rows.ts'

export const couponsOf = (store: Store, user: UserRow) =>
  rowsOf(store.coupons).filter((coupon) => coupon.user_id === user.id)

/**
 * Returns the coupons that can be used for an order of this type and amount. If no amount is known (0), coupons with
 * a minimum amount are included as well.
 */
export const usableCoupons = (store: Store, user: UserRow, type: string, amount: number) =>
  couponsOf(store, user).filter(
    (coupon) =>
      coupon.status !== 'used' &&
      coupon.valid_end * 1000 > Date.now() &&
      ['all', type].includes(coupon.applicable_scope) &&
      (!amount || coupon.min_order_amount <= amount),
  )

/**
 * The `value` of a percent coupon is the part of the price that remains: 0.8 takes off 20 percent. Other coupons take
 * off `value` yuan.
 */
export const discountedPrice = ({ type, value }: CouponRow, price: number) =>
  Math.max(Math.round((type === 'percent' ? price * value : price - value) * 100) / 100, 0)
