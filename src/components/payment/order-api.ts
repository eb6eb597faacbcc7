import { api } from '@/api'
import { isReplyLost } from '@/api/outcomes'
import type { OrderType } from '@/api/records/coupon'
import type { PaymentOrder, GoodsType, WelfarePackage } from '@/api/records/order'
import type { ApiError, ApiReply, Id } from '@/api/records/reply'
import { replyData, readableReason } from '@/api/replies'
import { createApiError } from '@/api/request-client'

export interface Sale {
  goods: WelfarePackage
  type: GoodsType
}

/** Where orders for 啾币 and for everything else go different ways. */
export interface OrderWay {
  create: (goods: WelfarePackage, coupon: Id) => Promise<ApiReply>
  ask: (orderNo: string) => Promise<ApiReply>
  isPaid: (order: PaymentOrder) => boolean
  /** Tells that it is paid. */
  thanks: (order: PaymentOrder) => string
  /** Tells where to look for a payment that nobody has confirmed in time. */
  lookLater: string
}

export const orderIn = (reply: ApiReply): PaymentOrder => replyData(reply)

/** Rejects also where something else has answered in the place of the service. */
export async function answered(call: Promise<ApiReply>) {
  const reply = await call
  if (isReplyLost(reply)) throw createApiError({ message: '', isReplyLost: true })
  return reply
}

/** A refusal by its status says as much of an order as one in a reply. Rejects while nobody knows how it stands. */
const answerTo = (question: Promise<ApiReply>) =>
  answered(question).catch((failure: ApiError): ApiReply => {
    const code = failure.response?.status ?? 0
    if (code < 400 || code >= 500 || code === 401) throw failure
    return { code, msg: readableReason(failure) }
  })

const chirp: OrderWay = {
  create: (goods) =>
    api.createChirpPayment({
      package_id: goods.id,
      price_cents: goods.price_cents,
      coins: goods.coins,
      pay_method: 'app',
      mobile: true,
    }),
  ask: (orderNo) => answerTo(api.queryChirpPaymentStatus(orderNo)),
  isPaid: ({ status }) => status === 'paid',
  thanks: ({ coins }) => `已到账 ${coins ?? ''} 啾币`,
  lookLater: '订单已提交，稍后可在啾币充值页查询到账',
}

const wayOfOthers = (type: OrderType): OrderWay => ({
  create: ({ id }, coupon_id) => api.createPayment({ package_id: id, type, pay_method: 'app', coupon_id }),
  ask: (order_no) => answerTo(api.queryPaymentStatus({ order_no })),
  isPaid: ({ status }) => Number(status) === 1,
  thanks: () => '支付成功',
  lookLater: '订单已提交，稍后可在购买记录中查看',
})

export const wayOf = (type: GoodsType) => (type === 'chirp' ? chirp : wayOfOthers(type))

/** Only orders with such a number can be paid again or asked for later. */
export const isChirpOrderNo = (text: unknown): text is string =>
  typeof text === 'string' && /^CC[0-9a-f]{30}$/.test(text)
