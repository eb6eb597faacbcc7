import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { createOrder, orderOf, completeOrder } from '../orders.ts'
import type { OrderRow } from '../rows.ts'

const kinds = ['combined', 'word', 'vip'] as const

/**
 * The app opens Alipay with the text `pay_info`. For orders of 啾币 (coins for gifts), this text arrives escaped for
 * HTML, and the app has to decode it first.
 */
const escapeAmpersands = (text: string) => text.replaceAll('&', '&amp;')

const cashierUrl = ({ origin }: Call, order: OrderRow) =>
  `${origin}/__service/cashier?order=${order.order_no}`

const chirpOrderReply = (call: Call, order: OrderRow) => ({
  order_no: order.order_no,
  status: order.status,
  coins: order.goods.coins,
  pay_info: escapeAmpersands(order.pay_info),
  payment_url: cashierUrl(call, order),
  expires_in: Math.max(Math.floor((order.expires_at - Date.now()) / 1000), 0),
})

export const payment: Endpoint = {
  create_payment: (call) => {
    const kind = kinds.find((kind) => kind === call.body.type)
    if (!kind) throw new Refusal('订单类型不正确')
    const order = createOrder(call, kind)
    if (!order.amount) completeOrder(call.store, order)
    const { order_no, pay_info, amount } = order
    const pay_url = cashierUrl(call, order)
    return ok({ order_no, final_amount: amount, pay_info: amount ? pay_info : '', pay_url })
  },

  query_order: (call) => {
    const { order_no, purchase } = orderOf(call, call.query.order_no)
    return ok({ order_no, status: purchase.status })
  },

  chirp_packages: ({ store }) => ok(store.packages.chirp),

  chirp_create: (call) => {
    const { store, body } = call
    const [price, coins] = [body.price_cents, body.coins].map(Number)
    const goods = store.packages.chirp.find(({ id }) => id === Number(body.package_id))
    if (goods && (goods.price_cents !== price || goods.coins !== coins))
      throw new Refusal('套餐价格已更新，请刷新后重试', 409)
    return ok(chirpOrderReply(call, createOrder(call, 'chirp')))
  },

  chirp_resume: (call) => {
    const order = orderOf(call, call.body.order_no)
    if (order.status === 'pending' && order.expires_at <= Date.now())
      throw new Refusal('订单已超时，请重新下单', 410)
    return ok(chirpOrderReply(call, order))
  },

  chirp_status: (call) => {
    const { status, goods } = orderOf(call, call.query.order)
    return ok({ status, coins: goods.coins })
  },
}
