import { showActionSheet } from './dialogs'
import { native, platform } from './runtime'

export interface CashierResult {
  /** Alipay has taken the money. */
  paid: boolean
  /** Its result status, such as 6001; empty when it never came to an answer. */
  status: string
  message: string
}

/** On iOS orders are paid on their web pages. */
export const hasCashier = platform !== 'ios'

/** Hands an order to Alipay. */
export async function openCashier(order: string): Promise<CashierResult> {
  return native ? (await import('./cashier-phone')).openAlipay(order) : playCashier(order)
}

/** Where the app runs in a browser there is no Alipay: its answers are played, and the local service plays along. */
const playedAnswers = [
  ['9000', '支付成功'],
  ['6001', '用户中途取消'],
  ['6002', '网络连接出错'],
  ['4000', '订单支付失败'],
  ['8000', '正在处理中'],
]

async function playCashier(order: string): Promise<CashierResult> {
  const items = playedAnswers.map(([status, message]) => `${message}（${status}）`)
  const choice = await showActionSheet({ title: '支付宝 · 演示收银台', items })
  const [status, message] = playedAnswers[choice ?? 1]
  const paid = status === '9000' && (await payAtLocalService(order))
  return paid || status !== '9000'
    ? { paid, status, message }
    : { paid: false, status: '4000', message: '订单参数异常' }
}

const payAtLocalService = (order: string) =>
  fetch('/__service/pay', { method: 'POST', body: JSON.stringify({ order }) }).then(
    ({ ok }) => ok,
    () => false,
  )
