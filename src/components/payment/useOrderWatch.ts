import { useIntervalFn } from '@vueuse/core'
import type { PaymentOrder } from '@/api/records/order'
import { isRefused } from '@/api/replies'
import { orderIn, type OrderApi } from './order-api'

const pollIntervalMs = 3000
const maxPolls = 20

/**
 * Watches an order for one minute: asks the service every three seconds whether the order is paid, even if earlier
 * replies have not arrived yet. A late reply still counts, unless the watch has ended or was started again by then.
 */
export function useOrderWatch(events: {
  onPaid: (order: PaymentOrder, paidOrder: PaymentOrder) => void
  /** Called after a minute if the service has not confirmed the payment. */
  onTimeout: () => void
}) {
  let watched: { orderApi: OrderApi; order: PaymentOrder } | undefined
  let pollCount = 0

  async function poll() {
    if (++pollCount > maxPolls) {
      stop()
      return events.onTimeout()
    }
    const polled = watched
    if (!polled?.order.order_no) return
    const reply = await polled.orderApi.loadStatus(polled.order.order_no).catch(() => undefined)
    if (polled !== watched || !reply || isRefused(reply)) return
    const currentOrder = orderIn(reply)
    if (polled.orderApi.isPaid(currentOrder)) events.onPaid(polled.order, currentOrder)
  }
  const { pause, resume } = useIntervalFn(poll, pollIntervalMs, { immediate: false })

  function start(orderApi: OrderApi, order: PaymentOrder) {
    watched = { orderApi, order }
    pollCount = 0
    resume()
  }
  function stop() {
    watched = undefined
    pause()
  }
  return { start, stop }
}
