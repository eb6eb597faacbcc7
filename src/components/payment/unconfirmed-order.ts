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
  /** The time when Alipay was opened, in milliseconds since 1970. */
  since: number
}

const maxAgeMs = 30 * 60_000
const storageKey = () => `undecided_order:${readUser()?.id ?? ''}`

/**
 * Stores the unconfirmed orders on the device, in place of those that were stored before. The phone may close the app
 * while Alipay is open. If the user then wants to buy the same package again, the app can warn about a double payment.
 */
export function storeUnconfirmedOrders(orders: UnconfirmedOrder[]) {
  if (!orders.length) return removeStorage(storageKey())
  const storedOrders = orders.map(({ sale: { type, goods }, order: { order_no }, isWithAlipay, since }) => ({
    sale: { type, goods: { id: goods.id, name: goods.name, price: goods.price } },
    order: { order_no },
    isWithAlipay,
    since,
  }))
  try {
    setStorage(storageKey(), storedOrders)
  } catch {
    // If the device is full, the orders are only remembered while the page is open.
  }
}

/** Whether Alipay was opened so recently that it may still charge the user for the order. */
export const isRecent = ({ since }: UnconfirmedOrder) => Date.now() - since < maxAgeMs

export function readUnconfirmedOrders() {
  const stored = getStorage<UnconfirmedOrder | UnconfirmedOrder[]>(storageKey())
  // An earlier version of the app stored only the last order, without a list.
  return [stored || []].flat().filter(isRecent)
}
