import type { GoodsType } from '../../src/api/records/order.ts'
import { Refusal, type Call, type Store } from '../core/call.ts'
import { addRow, rowsOf } from '../core/rows.ts'
import { timeText } from '../core/times.ts'
import { extendMembership } from '../users/users.ts'
import { discountedPrice, usableCoupons } from './coupons.ts'
import { changeChirps, changeCredits } from './money.ts'
import type { OrderRow } from './rows.ts'
import { yuan } from './yuan.ts'

export const paymentTimeLimitSeconds = 600

const randomHex = (length: number) => crypto.randomUUID().replaceAll('-', '').slice(0, length)

export function createOrder(call: Call, type: GoodsType): OrderRow {
  const { store, user, body } = call
  const goods = store.packages[type]?.find(({ id }) => id === Number(body.package_id))
  if (!goods) throw new Refusal('套餐不存在或已下架', 404)
  const price = type === 'chirp' ? goods.price_cents! / 100 : Number(goods.price)
  const coupon = claimCoupon(call, type, price)
  const amount = coupon ? discountedPrice(coupon, price) : price
  const order_no =
    type === 'chirp' ? `CC${randomHex(30)}` : `QM${timeText().replace(/\D/g, '')}${randomHex(8)}`
  const name = goods.title ?? goods.name
  const content = { out_trade_no: order_no, total_amount: yuan(amount), subject: name }
  const purchase = addRow(store.purchases, {
    user_id: user.id,
    package_name: name,
    package_display_name: name,
    amount: yuan(amount),
    original_amount: yuan(price),
    discount_amount: yuan(price - amount),
    coupon_id: coupon?.id ?? 0,
    coupon_title: coupon?.title ?? '',
    order_no,
    status: 0,
    pay_time: '',
    created_at: timeText(),
  })
  if (coupon) coupon.status = 'locked'
  return (store.orders[order_no] = {
    order_no,
    user_id: user.id,
    type,
    goods,
    amount,
    coupon,
    status: 'pending',
    expires_at: Date.now() + paymentTimeLimitSeconds * 1000,
    pay_info: `app_id=2026100000000001&biz_content=${encodeURIComponent(JSON.stringify(content))}&charset=utf-8&method=alipay.trade.app.pay&sign=${randomHex(32)}`,
    purchase,
  })
}

/**
 * Returns the coupon that the user has chosen for an order. If an earlier unpaid order holds the coupon, that order
 * is closed.
 */
function claimCoupon({ store, user, body }: Call, type: GoodsType, price: number) {
  if (type === 'chirp' || !Number(body.coupon_id)) return undefined
  const coupon = usableCoupons(store, user, type, price).find(({ id }) => id === Number(body.coupon_id))
  if (!coupon) throw new Refusal('优惠券不可用或已过期')
  const previousOrder = rowsOf(store.orders).find(
    (order) => order.coupon === coupon && order.status === 'pending',
  )
  if (previousOrder) {
    previousOrder.status = 'closed'
    previousOrder.purchase.status = 2
  }
  return coupon
}

/**
 * Marks an order as paid, and gives the user the membership, credits or 啾币 (coins for gifts) in it. Does nothing if
 * the order is no longer pending.
 */
export function completeOrder(store: Store, order: OrderRow) {
  if (order.status !== 'pending') return
  order.status = 'paid'
  order.purchase.status = 1
  order.purchase.pay_time = timeText()
  if (order.coupon) order.coupon.status = 'used'
  const user = store.users[order.user_id]
  const { vip_days, days = vip_days, word_count, coins } = order.goods
  extendMembership(user, Number(days) || 0)
  changeCredits(store, user, Number(word_count) || 0, '购买字包', order.purchase.package_name)
  if (coins) changeChirps(store, user, `充值 ${coins} 啾币`, { available: coins })
}

export function orderOf({ store, user }: Call, orderNo: unknown) {
  const order = store.orders[String(orderNo)]
  if (order?.user_id !== user.id) throw new Refusal('充值单不存在', 404)
  return order
}
