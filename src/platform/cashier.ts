import { showActionSheet } from './dialogs'
import { hasPhonePlugins, platform } from './runtime'

export interface CashierResult {
  /** Whether Alipay has received the money. */
  paid: boolean
  /** The result code of Alipay, such as 6001 if the user has cancelled. Empty if Alipay did not return one. */
  status: string
  message: string
}

/** Whether orders are paid with Alipay inside the app. On iOS they are paid on a web page. */
export const canPayInApp = platform !== 'ios'

export async function openAlipay(signedOrder: string): Promise<CashierResult> {
  return hasPhonePlugins
    ? (await import('./cashier-phone')).openAlipay(signedOrder)
    : simulateAlipay(signedOrder)
}

/**
 * The results from which developers and testers can choose when Alipay is simulated. If they choose 9000, the order
 * is marked as paid in the local service that is used for development.
 */
const simulatedResults = [
  ['9000', '支付成功'],
  ['6001', '用户中途取消'],
  ['6002', '网络连接出错'],
  ['4000', '订单支付失败'],
  ['8000', '正在处理中'],
]

async function simulateAlipay(signedOrder: string): Promise<CashierResult> {
  const items = simulatedResults.map(([status, message]) => `${message}（${status}）`)
  const choice = await showActionSheet({ title: '支付宝 · 演示收银台', items })
  const [status, message] = simulatedResults[choice ?? 1]
  const paid = status === '9000' && (await payAtLocalService(signedOrder))
  return paid || status !== '9000'
    ? { paid, status, message }
    : { paid: false, status: '4000', message: '订单参数异常' }
}

const payAtLocalService = (order: string) =>
  fetch('/__service/pay', { method: 'POST', body: JSON.stringify({ order }) }).then(
    ({ ok }) => ok,
    () => false,
  )
