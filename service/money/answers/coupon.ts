import { ok, pageOf, type Endpoint } from '../../core/call.ts'
import { addRow } from '../../core/rows.ts'
import { couponsOf, usableCoupons } from '../coupons.ts'
import { newUserCoupon } from '../seed/coupons.ts'

export const coupon: Endpoint = {
  get_available_coupons: ({ store, user, query }) =>
    ok(usableCoupons(store, user, query.order_type, Number(query.amount) || 0)),

  // What an unpaid order holds is still the user's to spend.
  get_user_coupons: ({ store, user, query }) => {
    const own = couponsOf(store, user).filter(
      ({ status }) => (status === 'used') === (query.status === 'used'),
    )
    const shown = own.map((row) => ({ ...row, status: row.status === 'used' ? 'used' : 'unused' }))
    return ok(pageOf(shown, query))
  },

  /** Once in a user's life. */
  claim_first_coupon: ({ store, user }) => {
    const given = newUserCoupon(user.id)
    if (couponsOf(store, user).some(({ title }) => title === given.title)) return ok({}, '已领取过新用户券')
    return ok({ coupon: addRow(store.coupons, given) })
  },
}
