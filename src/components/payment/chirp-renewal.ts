import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import type { StillWanted } from '@/api/quote'
import type { PaymentOrder } from '@/api/records/order'
import { isSuccess, recordOrEmpty, replyText } from '@/api/replies'
import { secureUrl } from '@/shell/secure-url'
import { orderIn, wayOf } from './order-api'

/** What has become of a 啾币 order; nothing at all when it has ended in another way. */
interface Renewal {
  /** It can be paid, as it stands now. */
  order?: PaymentOrder
  /** It has been paid meanwhile. */
  paid?: PaymentOrder
  /** Why it cannot be paid. */
  text?: string
  timedOut?: boolean
}

/** Before an order is paid once more, in the Alipay app or on its web page. */
export async function renewChirpOrder(
  order: PaymentOrder,
  pay_method: 'app' | 'h5',
  isWanted: StillWanted,
): Promise<Renewal> {
  const { order_no = '' } = order
  const known = await wayOf('chirp').ask(order_no)
  if (!isSuccess(known)) return { text: replyText(known, '暂时无法确认订单状态，请稍后重试') }
  const state = orderIn(known)
  if (state.status === 'paid') return { paid: state }
  if (state.status !== 'pending' || !isWanted()) return {}
  if (pay_method === 'h5' && secureUrl(order.payment_url)) return { order }

  const reply = await outcomeOf(api.resumeChirpPayment({ order_no, pay_method, mobile: true }))
  if (Number(reply.code) === 410) return { timedOut: true, text: replyText(reply, '订单已超时，请重新下单') }
  const renewed: PaymentOrder = recordOrEmpty(reply.data)
  if (!isSuccess(reply) || renewed.order_no !== order_no) return { order }
  return renewed.status === 'paid' ? { paid: renewed } : { order: { ...order, ...renewed } }
}
