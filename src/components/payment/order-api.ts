import { api } from '@/api'
import { isReplyLost } from '@/api/outcomes'
import type { OrderType } from '@/api/records/coupon'
import type { PaymentOrder, GoodsType, WelfarePackage } from '@/api/records/order'
import type { ApiError, ApiReply, Id } from '@/api/records/reply'
import { replyData, readableReason } from '@/api/replies'
import { createApiError } from '@/api/request-client'

export interface OrderItem {
  goods: WelfarePackage
  type: GoodsType
}

/**
 * The requests and texts for one kind of order. Orders for 啾币 (coins for gifts) and all other orders use different
 * actions of the service.
 */
export interface OrderApi {
  create: (goods: WelfarePackage, coupon: Id) => Promise<ApiReply>
  loadStatus: (orderNo: string) => Promise<ApiReply>
  isPaid: (order: PaymentOrder) => boolean
  /** The text for the user when the order is paid. */
  successText: (order: PaymentOrder) => string
  /** Shown if the payment was not confirmed in time. Tells the user where to look for the order later. */
  unconfirmedText: string
}

export const orderIn = (reply: ApiReply): PaymentOrder => replyData(reply)

/**
 * Resolves with the reply to a request. Rejects if the reply was lost, or if something else has replied instead of
 * the service, such as the login page of a public network.
 */
export async function replyOrThrow(call: Promise<ApiReply>) {
  const reply = await call
  if (isReplyLost(reply)) throw createApiError({ message: '', isReplyLost: true })
  return reply
}

/**
 * Resolves with the service's reply about an order. A refusal counts as a reply too, even if it came as an HTTP error
 * from 400 to 499.
 *
 * Rejects after other errors, such as a server error: they do not tell whether the order is paid. Also rejects if the
 * login has expired (401).
 */
const refusalAsReply = (request: Promise<ApiReply>) =>
  replyOrThrow(request).catch((failure: ApiError): ApiReply => {
    const code = failure.response?.status ?? 0
    if (code < 400 || code >= 500 || code === 401) throw failure
    return { code, msg: readableReason(failure) }
  })

const coinOrderApi: OrderApi = {
  create: (goods) =>
    api.createChirpPayment({
      package_id: goods.id,
      price_cents: goods.price_cents,
      coins: goods.coins,
      pay_method: 'app',
      mobile: true,
    }),
  loadStatus: (orderNo) => refusalAsReply(api.queryChirpPaymentStatus(orderNo)),
  isPaid: ({ status }) => status === 'paid',
  successText: ({ coins }) => `已到账 ${coins ?? ''} 啾币`,
  unconfirmedText: '订单已提交，稍后可在啾币充值页查询到账',
}

const packageOrderApi = (type: OrderType): OrderApi => ({
  create: ({ id }, coupon_id) => api.createPayment({ package_id: id, type, pay_method: 'app', coupon_id }),
  loadStatus: (order_no) => refusalAsReply(api.queryPaymentStatus({ order_no })),
  isPaid: ({ status }) => Number(status) === 1,
  successText: () => '支付成功',
  unconfirmedText: '订单已提交，稍后可在购买记录中查看',
})

export const orderApiFor = (type: GoodsType) => (type === 'chirp' ? coinOrderApi : packageOrderApi(type))

/**
 * Whether a text is the number of an order for 啾币. Without a valid number, an order can neither be paid again nor
 * looked up later.
 */
export const isCoinOrderNo = (text: unknown): text is string =>
  typeof text === 'string' && /^CC[0-9a-f]{30}$/.test(text)
