import { useIntervalFn } from '@vueuse/core'
import type { PaymentOrder } from '@/api/records/order'
import { isRefused } from '@/api/replies'
import { orderIn, type OrderWay } from './order-api'

const every = 3000
const mostLooks = 20

/**
 * Asks again and again whether an order is paid. No look waits for the one before: a slow answer still counts, as long
 * as the same order is watched.
 */
export function useOrderWatch(tell: {
  paid: (order: PaymentOrder, state: PaymentOrder) => void
  /** Nobody has confirmed it in time. */
  over: () => void
}) {
  let watched: { way: OrderWay; order: PaymentOrder } | undefined
  let looks = 0

  async function look() {
    if (++looks > mostLooks) {
      stop()
      return tell.over()
    }
    const own = watched
    if (!own?.order.order_no) return
    const reply = await own.way.ask(own.order.order_no).catch(() => undefined)
    if (own !== watched || !reply || isRefused(reply)) return
    const state = orderIn(reply)
    if (own.way.isPaid(state)) tell.paid(own.order, state)
  }
  const { pause, resume } = useIntervalFn(look, every, { immediate: false })

  function start(way: OrderWay, order: PaymentOrder) {
    watched = { way, order }
    looks = 0
    resume()
  }
  function stop() {
    watched = undefined
    pause()
  }
  return { start, stop }
}
