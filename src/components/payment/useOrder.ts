import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { isReplyLost, isOutcomeUnknown, refusalReason } from '@/api/outcomes'
import type { PaymentOrder } from '@/api/records/order'
import type { ApiError, Id } from '@/api/records/reply'
import { isRefused, isSameId, numberOrZero, replyText } from '@/api/replies'
import { useCountdown } from '@/composables/useCountdown'
import { hasCashier, openCashier } from '@/platform/cashier'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { openSystemBrowser } from '@/platform/system'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { secureUrl } from '@/shell/secure-url'
import { decisionOf } from './cashier-decision'
import { renewChirpOrder } from './chirp-renewal'
import { answered, isChirpOrderNo, orderIn, wayOf, type Sale } from './order-api'
import { findUndecided, keepUndecided, type UndecidedOrder } from './undecided-order'
import { useOrderWatch } from './useOrderWatch'

const payingTime = 600
const failedText = '创建订单失败'
const laterText = '暂时无法继续支付，请稍后重试'
/** Nothing was left to pay: if the order got through, it is done. */
const unknownText = '暂时无法确认订单，请先在购买记录中查看，避免重复购买'
const twiceText = '上一笔订单仍在确认中，再次支付可能重复扣款。仍要继续吗？'
const onceMoreText = '上一笔订单已支付成功。\n要再买一份吗？'
/** What Alipay's answer means for a 啾币 order, which can be paid again. */
const chirpTexts = {
  cancelled: '已取消支付，可继续使用当前订单',
  offline: '支付宝网络连接失败，可从网页收银台继续支付',
  failed: '支付宝未能处理本次支付，可从网页收银台继续当前订单',
}

export interface OrderEvents {
  /** A new 啾币 order exists, also when the sheet was closed meanwhile. */
  ordered: (orderNo: string) => void
  success: (paid?: { orderNo: string }) => void
  /** The service takes no such order: its coupon may be gone. */
  refused: () => void
  close: () => void
}

/**
 * The way of an order from the sheet to Alipay and back. One step runs at a time, and what arrives after the sheet was
 * closed or opened anew changes nothing.
 */
export function useOrder(tell: OrderEvents) {
  const isOpen = ref(false)
  const sale = shallowRef<Sale>({ goods: { id: 0, name: '', price: 0 }, type: 'vip' })
  const isChirp = computed(() => sale.value.type === 'chirp')
  const way = computed(() => wayOf(sale.value.type))
  /** A 啾币 order that can be paid again. */
  const held = shallowRef<PaymentOrder>()
  const message = ref('')
  const offersWebCashier = ref(false)

  const busy = ref(false)
  /** Alipay has the order: nobody pays another one before that is decided. */
  const confirming = ref(false)
  /** With which Alipay lies above the app; not for 啾币, which only the service confirms. */
  let payingFor: PaymentOrder | undefined
  const timedOut = ref(false)
  const { seconds, start: countDown } = useCountdown()
  const expired = computed(() => timedOut.value || !seconds.value)
  const isBlocked = computed(() => busy.value || expired.value || confirming.value)

  let visit = 0
  onScopeDispose(() => visit++)
  const hereNow = () => {
    const own = visit
    return () => own === visit
  }
  /** Of the running step: whether the sheet is still the one that it began in. */
  let isHere = hereNow()
  const heard = async <T>(request: Promise<T>) => {
    const reply = await request
    return isHere() ? reply : undefined
  }

  function leave() {
    visit++
    watch.stop()
    held.value = payingFor = undefined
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

  let undecided: UndecidedOrder | undefined
  const note = (next?: UndecidedOrder) => keepUndecided((undecided = next))
  /** By its number: an order that is paid again comes as another record. */
  const undecidedOf = ({ order_no }: PaymentOrder) =>
    undecided?.order.order_no === order_no ? undecided : undefined
  function handToAlipay(order: PaymentOrder) {
    note({ sale: sale.value, order, isWithAlipay: true })
    watch.start(way.value, order)
  }
  function takeBack(order: PaymentOrder) {
    const own = undecidedOf(order)
    if (own) note({ ...own, isWithAlipay: false })
  }
  function decide(order: PaymentOrder) {
    if (undecidedOf(order)) note()
  }

  /** The service has the money. */
  function finish(order: PaymentOrder, state: PaymentOrder) {
    decide(order)
    void showAlert(way.value.thanks({ coins: sale.value.goods.coins, ...state }))
    const paid = paidBy(order)
    close()
    tell.success(paid)
  }
  const paidBy = (order: PaymentOrder) => (isChirp.value ? { orderNo: order.order_no! } : undefined)

  const watch = useOrderWatch({
    paid: finish,
    over() {
      if (!confirming.value || payingFor) return
      void showAlert(way.value.lookLater)
      close()
    },
  })

  async function step(run: () => Promise<unknown>, whenFailed: (failure: ApiError) => void) {
    if (isBlocked.value) return
    isHere = hereNow()
    busy.value = true
    try {
      await run()
    } catch (failure) {
      // An ended login is told by the login page.
      if (isHere() && (failure as ApiError).response?.status !== 401) whenFailed(failure as ApiError)
    }
    busy.value = false
  }

  function continueLater() {
    confirming.value = false
    message.value = laterText
  }

  /** `due`: what the sheet says is to be paid. */
  const pay = (coupon: Id, due: number) =>
    step(
      async () => {
        const order = held.value ? await renewed(held.value, 'app') : await created(coupon, due)
        const payable = order && (await withPage(order))
        if (payable) handOver(payable)
      },
      (failure) => {
        if (held.value) return continueLater()
        if (!isReplyLost(failure)) tell.refused()
        const isUnknown = !due && isOutcomeUnknown(failure)
        void showAlert(isUnknown ? unknownText : refusalReason(failure, failedText))
        if (isUnknown) close()
      },
    )

  async function created(coupon: Id, due: number) {
    const before = orderOfSame()
    if (before && !(await mayPayAgain(before))) return
    const ofChirp = isChirp.value
    const reply = await answered(way.value.create(sale.value.goods, coupon))
    const order = orderIn(reply)
    if (ofChirp && order.order_no) tell.ordered(order.order_no)
    if (!isHere()) return
    if (isRefused(reply)) {
      tell.refused()
      return void showAlert(replyText(reply, failedText))
    }
    if (ofChirp) return isChirpOrderNo(order.order_no) ? hold(order) : order
    return (await costsAsShown(order, due)) ? order : undefined
  }

  /** A price may have risen since it was loaded: nobody is sent to pay more than they were shown. */
  async function costsAsShown({ final_amount }: PaymentOrder, due: number) {
    const price = Number(final_amount)
    // Both sides round to the fen.
    if (!(price - due > 0.015)) return true
    const question = `实付金额已变为 ¥${price.toFixed(2)}，\n是否继续支付？`
    const agreed = await heard(showConfirm(question, { confirmText: '继续支付' }))
    if (agreed === false) close()
    return agreed
  }

  function orderOfSame() {
    const { goods, type } = sale.value
    undecided ??= findUndecided()
    const isSame = undecided?.sale.type === type && isSameId(undecided.sale.goods.id, goods.id)
    return isSame && undecided?.order.order_no ? undecided : undefined
  }

  /** Whoever buys the same thing once more may have paid for it already, or may be about to. */
  async function mayPayAgain({ sale: before, order, isWithAlipay }: UndecidedOrder) {
    const reply = await heard(way.value.ask(order.order_no!))
    if (!reply) return false
    const isPaid = !isRefused(reply) && way.value.isPaid(orderIn(reply))
    if (!isPaid) return !isWithAlipay || heard(showConfirm(twiceText, { confirmText: '继续支付' }))
    if (before === sale.value) {
      finish(order, orderIn(reply))
      return false
    }
    // The sheet was opened anew, perhaps long after: this may be meant as another purchase.
    decide(order)
    tell.success(paidBy(order))
    return heard(showConfirm(onceMoreText, { confirmText: '再买一份' }))
  }

  /** The time that a reply names runs from then on: it is not kept for a later one that names none. */
  function hold({ expires_in, ...order }: PaymentOrder) {
    held.value = order
    const rest = numberOrZero(expires_in)
    if (Number.isInteger(rest) && rest > 0 && rest <= payingTime) countDown(rest)
    return order
  }

  async function renewed(order: PaymentOrder, method: 'app' | 'h5') {
    const renewal = await heard(renewChirpOrder(order, method, isHere))
    if (!renewal) return
    if (renewal.paid) return void finish(order, renewal.paid)
    message.value = renewal.text ?? ''
    timedOut.value = renewal.timedOut === true
    return renewal.order && hold(renewal.order)
  }

  /** Without a cashier a 啾币 order is paid on its web page, and a new one may come without. */
  const withPage = (order: PaymentOrder) =>
    hasCashier || !held.value || secureUrl(order.payment_url) ? order : renewed(order, 'h5')

  function handOver(order: PaymentOrder) {
    if (!isChirp.value && parseFloat(String(order.final_amount)) <= 0) return finish(order, order)
    const page = secureUrl(isChirp.value ? order.payment_url : order.pay_url)
    const toAlipay = hasCashier && order.pay_info
    if (!toAlipay && !page) return void showAlert(failedText)
    handToAlipay(order)
    if (!toAlipay) return void navigateTo('/pages/webview/webview', { url: page })
    message.value = ''
    confirming.value = true
    void askAlipay(order)
  }

  async function askAlipay(order: PaymentOrder) {
    const isOpenStill = hereNow()
    const ofChirp = isChirp.value
    const info = String(order.pay_info)
    if (!ofChirp) payingFor = order
    // The service may have written the order for a web page.
    const answer = await openCashier(ofChirp ? info.replace(/&amp;(?=[a-z_]+=)/g, '&') : info)
    if (payingFor === order) payingFor = undefined
    const decision = decisionOf(answer)
    if (decision === 'paid') return ofChirp ? undefined : thank(order, isOpenStill())
    if (decision === 'cancelled') decide(order)
    if (decision !== 'pending') takeBack(order)
    if (!isOpenStill()) return
    confirming.value = decision === 'pending'
    if (decision === 'pending') {
      message.value = '支付宝正在确认支付结果'
      if (!ofChirp) watch.start(way.value, order)
    } else if (ofChirp) {
      message.value = chirpTexts[decision]
      offersWebCashier.value ||= decision !== 'cancelled'
    } else showToast(decision === 'cancelled' ? '已取消支付' : '支付失败，请重试')
  }

  /** Alipay has the money; the service may have said so before. */
  function thank(order: PaymentOrder, isOpenStill: boolean) {
    if (!undecidedOf(order)) return
    decide(order)
    if (isOpenStill) close()
    showToast({ title: '支付成功', icon: 'success' })
    tell.success()
  }

  const payOnWeb = () =>
    step(async () => {
      const order = offersWebCashier.value && held.value && (await renewed(held.value, 'h5'))
      if (!order) return
      const page = secureUrl(order.payment_url)
      if (!page) return void (message.value = '当前订单暂未提供网页收银台，请联系客服')
      confirming.value = true
      handToAlipay(order)
      const opened = await heard(openSystemBrowser(page).catch(() => false))
      if (opened !== false) return
      takeBack(order)
      confirming.value = false
      message.value = '网页收银台暂时无法打开，请稍后重试'
    }, continueLater)

  return {
    isOpen,
    sale,
    isChirp,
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
