import { ok, pageOf, type Endpoint } from '../../core/call.ts'
import { addRow } from '../../core/rows.ts'
import { couponsOf, usableCoupons } from '../coupons.ts'
import { newUserCoupon } from '../seed/coupons.ts'

export const coupon: Endpoint = {
  get_available_coupons: ({ store, user, query }) =>
    ok(usableCoupons(store, user, query.order_type, Number(query.amount) || 0)),

  // A coupon that belongs to an unpaid order can still be used for another one, so it is listed as unused.
  get_user_coupons: ({ store, user, query }) => {
    const own = couponsOf(store, user).filter(
      ({ status }) => (status === 'used') === (query.status === 'used'),
    )
    const listedCoupons = own.map((row) => ({ ...row, status: row.status === 'used' ? 'used' : 'unused' }))
    return ok(pageOf(listedCoupons, query))
  },

  /** Each user can claim this coupon only once, even after it was used. */
  claim_first_coupon: ({ store, user }) => {
    const firstCoupon = newUserCoupon(user.id)
    if (couponsOf(store, user).some(({ title }) => title === firstCoupon.title))
      return ok({}, '已领取过新用户券')
    return ok({ coupon: addRow(store.coupons, firstCoupon) })
  },
}
