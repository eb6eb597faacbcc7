import type { PaymentOrder } from '@/api/records/order'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'
import type { Sale } from './order-api'

/** What was handed to Alipay, and may be paid whatever it has said. */
export interface UndecidedOrder {
  sale: Sale
  order: PaymentOrder
  isWithAlipay: boolean
}

const keptFor = 30 * 60_000
const key = () => `undecided_order:${readUser()?.id ?? ''}`

/** A phone may end the app while Alipay is in front of it: its user comes back to pay for the same thing again. */
export function keepUndecided(undecided?: UndecidedOrder) {
  if (!undecided) return removeStorage(key())
  const { sale, order, isWithAlipay } = undecided
  const { id, name, price } = sale.goods
  const kept = { sale: { type: sale.type, goods: { id, name, price } }, order: { order_no: order.order_no } }
  try {
    setStorage(key(), { ...kept, isWithAlipay, since: Date.now() })
  } catch {
    // On a full device it is known as long as the app runs.
  }
}

export function findUndecided(): UndecidedOrder | undefined {
  const kept = getStorage<UndecidedOrder & { since: number }>(key())
  return kept && Date.now() - kept.since < keptFor ? kept : undefined
}
