import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import type { IsWanted } from '@/api/quote'
import type { PaymentOrder } from '@/api/records/order'
import { isSuccess, recordOrEmpty, replyText } from '@/api/replies'
import { secureUrl } from '@/shell/secure-url'
import { orderIn, orderApiFor } from './order-api'

/**
 * The result of checking whether an order for 啾币 (coins for gifts) can still be paid. No field is set if there is
 * nothing to pay or to report, for example because the user has closed the sheet.
 */
interface UnpaidOrderCheck {
  /** The order with its newest payment data, if it can be paid. */
  payableOrder?: PaymentOrder
  /** The order, if it turned out to be paid already. */
  paidOrder?: PaymentOrder
  /** The reason why the order cannot be paid, as a text for the user. */
  reason?: string
  isOrderExpired?: boolean
}

/**
 * Asks the service whether an order for 啾币 is still unpaid, and loads its latest payment data. Call this before the
 * user tries again to pay the order, because the first attempt may have succeeded.
 *
 * `pay_method` is "app" for the Alipay app, and "h5" for Alipay's web page.
 */
export async function checkUnpaidCoinOrder(
  order: PaymentOrder,
  pay_method: 'app' | 'h5',
  isWanted: IsWanted,
): Promise<UnpaidOrderCheck> {
  const { order_no = '' } = order
  const statusReply = await orderApiFor('chirp').loadStatus(order_no)
  if (!isSuccess(statusReply)) return { reason: replyText(statusReply, '暂时无法确认订单状态，请稍后重试') }
  const currentOrder = orderIn(statusReply)
  if (currentOrder.status === 'paid') return { paidOrder: currentOrder }
  if (currentOrder.status !== 'pending' || !isWanted()) return {}
  if (pay_method === 'h5' && secureUrl(order.payment_url)) return { payableOrder: order }

  const reply = await outcomeOf(api.resumeChirpPayment({ order_no, pay_method, mobile: true }))
  if (Number(reply.code) === 410)
    return { isOrderExpired: true, reason: replyText(reply, '订单已超时，请重新下单') }
  // If the service sends no new payment data, the old data is used.
  const renewed: PaymentOrder = recordOrEmpty(reply.data)
  if (!isSuccess(reply) || renewed.order_no !== order_no) return { payableOrder: order }
  return renewed.status === 'paid' ? { paidOrder: renewed } : { payableOrder: { ...order, ...renewed } }
}
