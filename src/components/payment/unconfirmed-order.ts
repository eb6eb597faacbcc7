import type { PaymentOrder } from '@/api/records/order'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'
import type { OrderItem } from './order-api'

/**
 * An order for which Alipay was opened. The user may have paid it, but neither Alipay nor the service has confirmed
 * that.
 */
export interface UnconfirmedOrder {
  /** What the user wants to buy, such as a membership or a package of credits. */
  sale: OrderItem
  order: PaymentOrder
  /** Whether Alipay may still charge the user. False once the payment has failed. */
  isWithAlipay: boolean
}

const maxAgeMs = 30 * 60_000
const storageKey = () => `undecided_order:${readUser()?.id ?? ''}`

/**
 * Stores the order on the device, or deletes the stored order if none is passed. The phone may close the app while
 * Alipay is open. If the user then wants to buy the same package again, the app can warn about a double payment.
 */
export function storeUnconfirmedOrder(unconfirmed?: UnconfirmedOrder) {
  if (!unconfirmed) return removeStorage(storageKey())
  const { sale, order, isWithAlipay } = unconfirmed
  const { id, name, price } = sale.goods
  const storedFields = {
    sale: { type: sale.type, goods: { id, name, price } },
    order: { order_no: order.order_no },
  }
  try {
    setStorage(storageKey(), { ...storedFields, isWithAlipay, since: Date.now() })
  } catch {
    // If the device is full, the order is only remembered while the page is open.
  }
}

export function readUnconfirmedOrder(): UnconfirmedOrder | undefined {
  const storedOrder = getStorage<UnconfirmedOrder & { since: number }>(storageKey())
  return storedOrder && Date.now() - storedOrder.since < maxAgeMs ? storedOrder : undefined
}
