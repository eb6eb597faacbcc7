import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { PaymentOrder } from '@/api/records/order'
import type { ApiError, ApiReply, Id } from '@/api/records/reply'
import { accepted, isRefused, recordIn, replyText } from '@/api/replies'
import { useCountdown } from '@/composables/useCountdown'
import { openCashier } from '@/platform/cashier'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { openSystemBrowser } from '@/platform/system'
import { showAlert } from '@/shell/dialogs'
import { decisionOf } from './cashier-decision'
import { isChirpOrderNo, orderIn, wayOf, type Sale } from './order-ways'
import { payPage } from './pay-page'
import { useOrderWatch } from './useOrderWatch'

const payingTime = 600
const waitText = '支付宝正在确认支付结果'
const laterText = '暂时无法继续支付，请稍后重试'
const failedText = '创建订单失败'
/** The order was free, so that it is done if it got through. */
const unknownText = '网络中断，请先在购买记录中查看订单，避免重复购买'

export interface OrderEvents {
  /** A new 啾币 order exists, also when the sheet was closed meanwhile. */
  ordered: (orderNo: string) => void
  success: (paid?: { orderNo: string }) => void
  close: () => void
}

/**
 * The way of an order from the sheet to Alipay and back. One step runs at a time, and what arrives after the sheet was
 * closed or opened anew changes nothing.
 */
export function useOrder(tell: OrderEvents) {
  const isOpen = ref(false)
  const sale = shallowRef<Sale>({ goods: { id: 0, name: '', price: 0 }, type: 'vip' })
  /** A 啾币 order that can be paid again. */
  const held = shallowRef<PaymentOrder>()
  const message = ref('')
  const offersWebCashier = ref(false)

  const busy = ref(false)
  /** Alipay has the order: nobody pays another one before it is decided. */
  const confirming = ref(false)
  const timedOut = ref(false)
  const { seconds, start: countDown } = useCountdown()
  const expired = computed(() => timedOut.value || !seconds.value)
  const isBlocked = computed(() => busy.value || expired.value || confirming.value)

  let visit = 0
  /** What was last handed to Alipay and may still turn out to be paid. */
  let undecided: { sale: Sale; order: PaymentOrder } | undefined
  let done: PaymentOrder | undefined

  const way = () => wayOf(sale.value.type)
  const watch = useOrderWatch({
    paid: finish,
    over() {
      if (!confirming.value) return
      const { lookLater } = way()
      close()
      void showAlert(lookLater)
    },
  })
  onScopeDispose(() => visit++)

  function leave() {
    visit++
    watch.stop()
    held.value = undefined
    message.value = ''
    confirming.value = timedOut.value = offersWebCashier.value = false
  }

  function open(next: Sale) {
    leave()
    sale.value = next
    isOpen.value = true
    countDown(payingTime)
  }

  function close() {
    if (!isOpen.value) return
    leave()
    isOpen.value = false
    tell.close()
  }

  function finish(order: PaymentOrder, state: PaymentOrder) {
    const { goods, type } = sale.value
    void showAlert(way().thanks({ coins: goods.coins, ...state }))
    done = order
    undecided = undefined
    close()
    tell.success(type === 'chirp' ? { orderNo: order.order_no! } : undefined)
  }

  type IsHere = () => boolean
  async function step(run: (isHere: IsHere) => Promise<unknown>, whenFailed: (failure: ApiError) => void) {
    if (isBlocked.value) return
    const own = visit
    const isHere = () => own === visit
    busy.value = true
    try {
      await run(isHere)
    } catch (failure) {
      // An ended login is told by the login page.
      if (isHere() && (failure as ApiError).code !== 401) whenFailed(failure as ApiError)
    }
    busy.value = false
  }

  function continueLater() {
    confirming.value = false
    message.value = laterText
  }

  const pay = (coupon: Id, isFree = false) =>
    step(
      async (isHere) => {
        const order = held.value ? await paidAgain(held.value, isHere) : await newOrder(coupon, isHere)
        if (order) handOver(order)
      },
      ({ response }) => {
        if (held.value || undecided) return continueLater()
        const isUnknown = isFree && !response
        if (isUnknown) close()
        void showAlert(isUnknown ? unknownText : failedText)
      },
    )

  async function paidAgain(order: PaymentOrder, isHere: IsHere) {
    return (await isPending(order, isHere)) ? renewed(order, 'app', isHere) : undefined
  }

  async function newOrder(coupon: Id, isHere: IsHere): Promise<PaymentOrder | undefined> {
    if (await wasPaid(isHere)) return
    undecided = undefined
    const isChirp = sale.value.type === 'chirp'
    const reply = await way().create(sale.value, coupon)
    const order = orderIn(reply)
    if (isChirp && order.order_no) tell.ordered(order.order_no)
    if (!isHere()) return
    if (isRefused(reply)) return void showAlert(replyText(reply, failedText))
    return isChirp && isChirpOrderNo(order.order_no) ? hold(order) : order
  }

  /** Whoever pays for the same thing once more may have paid already. */
  async function wasPaid(isHere: IsHere) {
    const { goods, type } = sale.value
    const before = undecided
    if (!before?.order.order_no || before.sale.type !== type || before.sale.goods.id !== goods.id)
      return false
    const reply = await way().ask(before.order.order_no)
    if (!isHere()) return true
    const state = orderIn(reply)
    const isPaid = !isRefused(reply) && way().isPaid(state)
    if (isPaid) finish(before.order, state)
    return isPaid
  }

  function hold(order: PaymentOrder) {
    held.value = order
    const rest = order.expires_in
    if (Number.isInteger(rest) && rest! > 0 && rest! <= payingTime) countDown(rest!)
    return order
  }

  async function isPending(order: PaymentOrder, isHere: IsHere) {
    const reply = await way().ask(order.order_no!)
    if (!isHere()) return false
    if (!accepted(reply)) {
      message.value = replyText(reply, '暂时无法确认订单状态，请稍后重试')
      return false
    }
    const state = orderIn(reply)
    if (way().isPaid(state)) finish(order, state)
    return state.status === 'pending'
  }

  /** The order as it can be paid now; as it was when the service cannot say. */
  async function renewed(order: PaymentOrder, pay_method: 'app' | 'h5', isHere: IsHere) {
    const { order_no } = order
    const reply: ApiReply = await api
      .resumeChirpPayment({ order_no, pay_method, mobile: true })
      .catch((failure) => failure)
    if (!isHere()) return
    if (Number(reply.code) === 410) {
      timedOut.value = true
      message.value = replyText(reply, '订单已超时，请重新下单')
      return
    }
    const state: PaymentOrder = recordIn(reply.data)
    if (!accepted(reply) || state.order_no !== order_no) return order
    if (way().isPaid(state)) return void finish(order, state)
    return hold({ ...order, ...state })
  }

  function handOver(order: PaymentOrder) {
    const isChirp = sale.value.type === 'chirp'
    if (!isChirp && parseFloat(String(order.final_amount)) <= 0) return finish(order, order)
    const page = payPage(isChirp ? order.payment_url : order.pay_url)
    if (!order.pay_info && !page) return void showAlert(failedText)
    message.value = ''
    watch.start(way(), order)
    if (!isChirp) undecided = { sale: sale.value, order }
    if (!order.pay_info) return void navigateTo('/pages/webview/webview', { url: page })
    confirming.value = true
    void askCashier(order)
  }

  async function askCashier(order: PaymentOrder) {
    const isChirp = sale.value.type === 'chirp'
    const own = visit
    const info = String(order.pay_info)
    // The service may have written the order for a web page.
    const answer = await openCashier(isChirp ? info.replace(/&amp;(?=[a-z_]+=)/g, '&') : info)
    const decision = decisionOf(answer)
    if (decision === 'paid') {
      if (!isChirp && order !== done) thank(own)
    } else if (own === visit) {
      if (decision === 'pending') message.value = waitText
      else if (isChirp) offerAgain(decision)
      else giveUp(decision)
    }
  }

  function thank(own: number) {
    undecided = undefined
    if (own === visit) close()
    showToast({ title: '支付成功', icon: 'success' })
    tell.success()
  }

  function offerAgain(decision: 'cancelled' | 'offline' | 'failed') {
    confirming.value = false
    message.value = {
      cancelled: '已取消支付，可继续使用当前订单',
      offline: '支付宝网络连接失败，可从网页收银台继续支付',
      failed: '支付宝未能处理本次支付，可从网页收银台继续当前订单',
    }[decision]
    if (decision !== 'cancelled') offersWebCashier.value = true
  }

  function giveUp(decision: 'cancelled' | 'offline' | 'failed') {
    confirming.value = false
    if (decision === 'cancelled') undecided = undefined
    showToast(decision === 'cancelled' ? '已取消支付' : '支付失败，请重试')
  }

  const payOnWeb = () =>
    step(async (isHere) => {
      let order = held.value
      if (!offersWebCashier.value || !order || !(await isPending(order, isHere))) return
      if (!payPage(order.payment_url)) order = await renewed(order, 'h5', isHere)
      if (!order) return
      const page = payPage(order.payment_url)
      message.value = page ? '' : '当前订单暂未提供网页收银台，请联系客服'
      if (!page) return
      confirming.value = true
      watch.start(way(), order)
      const opened = await openSystemBrowser(page).catch(() => false)
      if (opened || !isHere()) return
      confirming.value = false
      message.value = '网页收银台暂时无法打开，请稍后重试'
    }, continueLater)

  return {
    isOpen,
    sale,
    held,
    message,
    offersWebCashier,
    busy,
    confirming,
    expired,
    isBlocked,
    seconds,
    open,
    close,
    pay,
    payOnWeb,
  }
}
