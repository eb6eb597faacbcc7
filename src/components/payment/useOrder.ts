import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { isReplyLost, isOutcomeUnknown, refusalReason } from '@/api/outcomes'
import type { PaymentOrder } from '@/api/records/order'
import type { ApiError, Id } from '@/api/records/reply'
import { isRefused, isSameId, numberOrZero, replyText } from '@/api/replies'
import { useCountdown } from '@/composables/useCountdown'
import { canPayInApp, openAlipay } from '@/platform/cashier'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { openSystemBrowser } from '@/platform/system'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { secureUrl } from '@/shell/secure-url'
import { cashierOutcomeOf } from './cashier-outcome'
import { checkUnpaidCoinOrder } from './unpaid-coin-order'
import { replyOrThrow, isCoinOrderNo, orderIn, orderApiFor, type OrderItem } from './order-api'
import {
  isRecent,
  readUnconfirmedOrders,
  storeUnconfirmedOrders,
  type UnconfirmedOrder,
} from './unconfirmed-order'
import { useOrderWatch } from './useOrderWatch'

const paymentTimeSeconds = 600
const failedText = '创建订单失败'
const cannotContinueText = '暂时无法继续支付，请稍后重试'
/** Shown if a free order was sent, but the service has not confirmed it. The purchase may be complete already. */
const unknownOutcomeText = '暂时无法确认订单，请先在购买记录中查看，避免重复购买'
const unconfirmedOrderQuestion = '上一笔订单仍在确认中，再次支付可能重复扣款。仍要继续吗？'
const buyAgainQuestion = '上一笔订单已支付成功。\n要再买一份吗？'
/** Shown if the payment for 啾币 (coins for gifts) has failed. The user can then try again to pay the same order. */
const coinOrderTexts = {
  cancelled: '已取消支付，可继续使用当前订单',
  offline: '支付宝网络连接失败，可从网页收银台继续支付',
  failed: '支付宝未能处理本次支付，可从网页收银台继续当前订单',
}

const isSamePackage = (one: OrderItem, other: OrderItem) =>
  one.type === other.type && isSameId(one.goods.id, other.goods.id)

export interface OrderEvents {
  /** Called when a new order for 啾币 exists, even if the user has closed the sheet meanwhile. */
  coinOrderCreated: (orderNo: string) => void
  /** Called when an order is paid. The order number is only passed for orders of 啾币. */
  success: (paid?: { orderNo: string }) => void
  /**
   * Called when the service does not accept a new order. The reason may be its coupon, so the coupons should be
   * loaded again.
   */
  refused: () => void
  close: () => void
}

/**
 * The steps of a purchase: creates the order, opens Alipay, and finds out whether the order is paid.
 *
 * Only one step runs at a time. If the user closes the sheet, or opens it for another purchase, late replies do not
 * change what the sheet shows.
 */
export function useOrder(events: OrderEvents) {
  const isOpen = ref(false)
  const item = shallowRef<OrderItem>({ goods: { id: 0, name: '', price: 0 }, type: 'vip' })
  const isForCoins = computed(() => item.value.type === 'chirp')
  const orderApi = computed(() => orderApiFor(item.value.type))
  /**
   * The unpaid order for 啾币 that was created in this sheet. If the payment fails, the user can try again to pay
   * this order. For other purchases, each attempt creates a new order, so this stays undefined.
   */
  const resumableOrder = shallowRef<PaymentOrder>()
  const message = ref('')
  const offersWebCashier = ref(false)

  const busy = ref(false)
  /**
   * True from the moment when Alipay opens until the result of the payment is known. The user cannot pay again
   * meanwhile.
   */
  const awaitingResult = ref(false)
  /**
   * The order for which Alipay is open right now. While this is set, the sheet does not close by itself after the
   * time limit, because Alipay can still report that the order is paid. Never set for orders of 啾币: the app does
   * not rely on Alipay's report for these, but only on the service.
   */
  let orderInAlipay: PaymentOrder | undefined
  const isOrderExpired = ref(false)
  const { secondsLeft, start: countDown } = useCountdown()
  const expired = computed(() => isOrderExpired.value || !secondsLeft.value)
  const isBlocked = computed(() => busy.value || expired.value || awaitingResult.value)

  /** Changes whenever the sheet opens or closes. */
  let visitNumber = 0
  onScopeDispose(() => visitNumber++)
  /**
   * Call this before a request. The returned function then tells whether the sheet is still open for the same
   * purchase.
   */
  const trackVisit = () => {
    const startVisit = visitNumber
    return () => startVisit === visitNumber
  }
  /** Returns false if the user has closed the sheet since they last tapped a payment button. */
  let isSameVisit = trackVisit()
  /** Resolves with the result of `request`, or with undefined if the user has closed the sheet meanwhile. */
  const unlessClosed = async <T>(request: Promise<T>) => {
    const reply = await request
    return isSameVisit() ? reply : undefined
  }

  function resetSheet() {
    visitNumber++
    orderWatch.stop()
    resumableOrder.value = orderInAlipay = undefined
    message.value = ''
    awaitingResult.value = isOrderExpired.value = offersWebCashier.value = false
  }
  function open(newItem: OrderItem) {
    resetSheet()
    item.value = newItem
    isOpen.value = true
    countDown(paymentTimeSeconds)
  }
  function close() {
    if (!isOpen.value) return
    resetSheet()
    isOpen.value = false
    events.close()
  }

  let unconfirmedOrders: UnconfirmedOrder[] = []
  /**
   * Returns the unconfirmed order with the same number as `order`. The objects themselves cannot be compared: each
   * attempt to pay an order creates a new object.
   */
  const findUnconfirmedOrder = ({ order_no }: PaymentOrder) =>
    unconfirmedOrders.find(({ order }) => order.order_no === order_no)
  /** Replaces the unconfirmed order with this number by `unconfirmed`. Without `unconfirmed`, deletes that order. */
  function setUnconfirmedOrder({ order_no }: PaymentOrder, unconfirmed?: UnconfirmedOrder) {
    unconfirmedOrders = unconfirmedOrders.filter(({ order }) => order.order_no !== order_no)
    if (unconfirmed) unconfirmedOrders.push(unconfirmed)
    storeUnconfirmedOrders(unconfirmedOrders)
  }
  /** Call this right before Alipay or its web page opens: from then on, the order may be paid at any time. */
  function trackPayment(order: PaymentOrder) {
    setUnconfirmedOrder(order, { sale: item.value, order, isWithAlipay: true, since: Date.now() })
    orderWatch.start(orderApi.value, order)
  }
  /**
   * Call this when Alipay has failed to charge the user. If they try to buy the package again, the app then does not
   * warn them that they might pay twice.
   */
  function markPaymentFailed(order: PaymentOrder) {
    const unconfirmed = findUnconfirmedOrder(order)
    if (unconfirmed) setUnconfirmedOrder(order, { ...unconfirmed, isWithAlipay: false })
  }
  const clearUnconfirmedOrder = (order: PaymentOrder) => setUnconfirmedOrder(order)
  /**
   * Call this when an order is paid. The app also forgets earlier orders for the same package, since it has asked about
   * them before the user paid again.
   */
  function clearPaidOrder(order: PaymentOrder) {
    const paid = findUnconfirmedOrder(order)
    if (!paid) return
    for (const earlier of unconfirmedOrders)
      if (isSamePackage(earlier.sale, paid.sale) && earlier.since <= paid.since)
        clearUnconfirmedOrder(earlier.order)
  }

  /**
   * Closes the sheet after a successful purchase. `order` has the data from before the payment. `paidOrder` has the
   * latest data, which the success message shows.
   */
  function finish(order: PaymentOrder, paidOrder: PaymentOrder) {
    clearPaidOrder(order)
    void showAlert(orderApi.value.successText({ coins: item.value.goods.coins, ...paidOrder }))
    const paid = successDetails(order)
    close()
    events.success(paid)
  }
  const successDetails = (order: PaymentOrder) =>
    isForCoins.value ? { orderNo: order.order_no! } : undefined

  const orderWatch = useOrderWatch({
    onPaid: finish,
    onTimeout() {
      // `awaitingResult` is false if the user can try to pay again, for example because Alipay has failed. The sheet
      // then stays open. It also stays open while the user is still in Alipay.
      if (!awaitingResult.value || orderInAlipay) return
      void showAlert(orderApi.value.unconfirmedText)
      close()
    },
  })

  async function runStep(run: () => Promise<unknown>, onFailure: (failure: ApiError) => void) {
    if (isBlocked.value) return
    isSameVisit = trackVisit()
    busy.value = true
    try {
      await run()
    } catch (failure) {
      // The user needs no message if the login has expired: the login page has opened and says so.
      if (isSameVisit() && (failure as ApiError).response?.status !== 401) onFailure(failure as ApiError)
    }
    busy.value = false
  }

  function showCannotContinue() {
    awaitingResult.value = false
    message.value = cannotContinueText
  }

  /** `amountDue` is the price that the sheet shows. */
  const pay = (couponId: Id, amountDue: number) =>
    runStep(
      async () => {
        const order = resumableOrder.value
          ? await recheckOrFinishOrder(resumableOrder.value, 'app')
          : await createOrder(couponId, amountDue)
        const payable = order && (await addPaymentPage(order))
        if (payable) openPayment(payable)
      },
      (failure) => {
        if (resumableOrder.value) return showCannotContinue()
        if (!isReplyLost(failure)) events.refused()
        const isUnknown = !amountDue && isOutcomeUnknown(failure)
        void showAlert(isUnknown ? unknownOutcomeText : refusalReason(failure, failedText))
        if (isUnknown) close()
      },
    )

  async function createOrder(couponId: Id, amountDue: number) {
    if (!(await confirmNewOrder())) return
    const isCoinOrder = isForCoins.value
    const reply = await replyOrThrow(orderApi.value.create(item.value.goods, couponId))
    const order = orderIn(reply)
    if (isCoinOrder && order.order_no) events.coinOrderCreated(order.order_no)
    if (!isSameVisit()) return
    if (isRefused(reply)) {
      events.refused()
      return void showAlert(replyText(reply, failedText))
    }
    if (isCoinOrder) return isCoinOrderNo(order.order_no) ? setResumableOrder(order) : order
    return (await confirmPriceIncrease(order, amountDue)) ? order : undefined
  }

  /**
   * Asks the user to confirm the payment if the order costs more than `amountDue`, the price on the sheet. The price may
   * have changed since the package was loaded.
   */
  async function confirmPriceIncrease({ final_amount }: PaymentOrder, amountDue: number) {
    const price = Number(final_amount)
    // The app and the service round prices to the fen, so the two prices may differ by one fen.
    if (!(price - amountDue > 0.015)) return true
    const question = `实付金额已变为 ¥${price.toFixed(2)}，\n是否继续支付？`
    const agreed = await unlessClosed(showConfirm(question, { confirmText: '继续支付' }))
    if (agreed === false) close()
    return agreed
  }

  /** Returns the earlier orders for the same package that the user may have paid already. */
  function findEarlierOrders() {
    if (!unconfirmedOrders.length) unconfirmedOrders = readUnconfirmedOrders()
    return unconfirmedOrders.filter(
      (unconfirmed) =>
        isRecent(unconfirmed) && isSamePackage(unconfirmed.sale, item.value) && unconfirmed.order.order_no,
    )
  }

  /**
   * Call this before a new order is created, because earlier orders for the same package may have been paid. Returns
   * true if the new order can be created without charging the user twice by accident.
   */
  async function confirmNewOrder() {
    const paidOrders: PaymentOrder[] = []
    let mayBeChargedLater = false
    for (const { sale: earlierItem, order, isWithAlipay } of findEarlierOrders()) {
      const reply = await unlessClosed(orderApi.value.loadStatus(order.order_no!))
      if (!reply) return false
      if (isRefused(reply) || !orderApi.value.isPaid(orderIn(reply))) {
        mayBeChargedLater ||= isWithAlipay
        continue
      }
      // The earlier order was not confirmed at once, so the user has tapped the pay button again in the same sheet. Now
      // the service has confirmed the payment: finish the purchase without a second order.
      if (earlierItem === item.value) {
        finish(order, orderIn(reply))
        return false
      }
      paidOrders.push(order)
      // The app has asked about the orders before this one when the user paid it.
      mayBeChargedLater = false
    }
    // The user has opened the sheet again since the earlier order. If that order is paid, they may want to buy the
    // package a second time, so ask them. Each question is asked only once, even if there are several earlier orders.
    for (const order of paidOrders) {
      clearPaidOrder(order)
      events.success(successDetails(order))
    }
    const wantsAnother =
      !paidOrders.length || (await unlessClosed(showConfirm(buyAgainQuestion, { confirmText: '再买一份' })))
    if (!wantsAnother) return false
    // If Alipay may still charge the user for an earlier order, they could pay for both orders, so ask them first.
    return (
      !mayBeChargedLater || unlessClosed(showConfirm(unconfirmedOrderQuestion, { confirmText: '继续支付' }))
    )
  }

  /**
   * Keeps an order for 啾币, so that the user can try again to pay it. The countdown is set to the time that is left
   * (`expires_in`). This time is not kept with the order, because it would be wrong at the next attempt.
   */
  function setResumableOrder({ expires_in, ...order }: PaymentOrder) {
    resumableOrder.value = order
    const remainingSeconds = numberOrZero(expires_in)
    if (Number.isInteger(remainingSeconds) && remainingSeconds > 0 && remainingSeconds <= paymentTimeSeconds)
      countDown(remainingSeconds)
    return order
  }

  /**
   * Call this before the user tries again to pay a 啾币 order. Checks whether the first attempt has succeeded, and
   * loads the latest payment data. Returns undefined if the order is paid already, or cannot be paid now.
   */
  async function recheckOrFinishOrder(order: PaymentOrder, method: 'app' | 'h5') {
    const check = await unlessClosed(checkUnpaidCoinOrder(order, method, isSameVisit))
    if (!check) return
    if (check.paidOrder) return void finish(order, check.paidOrder)
    message.value = check.reason ?? ''
    isOrderExpired.value = check.isOrderExpired === true
    return check.payableOrder && setResumableOrder(check.payableOrder)
  }

  /**
   * On phones where the app cannot open Alipay, an order for 啾币 is paid on a web page. If the order does not
   * contain the address of that page, the address is loaded here.
   */
  const addPaymentPage = (order: PaymentOrder) =>
    canPayInApp || !resumableOrder.value || secureUrl(order.payment_url)
      ? order
      : recheckOrFinishOrder(order, 'h5')

  /**
   * Opens Alipay or, if that is not possible, a web page on which the order can be paid. A free order needs neither.
   */
  function openPayment(order: PaymentOrder) {
    if (!isForCoins.value && parseFloat(String(order.final_amount)) <= 0) return finish(order, order)
    const pageUrl = secureUrl(isForCoins.value ? order.payment_url : order.pay_url)
    const canOpenAlipay = canPayInApp && order.pay_info
    if (!canOpenAlipay && !pageUrl) return void showAlert(failedText)
    trackPayment(order)
    if (!canOpenAlipay) return void navigateTo('/pages/webview/webview', { url: pageUrl })
    message.value = ''
    awaitingResult.value = true
    void payInAlipay(order)
  }

  async function payInAlipay(order: PaymentOrder) {
    const isStillOpen = trackVisit()
    const isCoinOrder = isForCoins.value
    const paymentData = String(order.pay_info)
    if (!isCoinOrder) orderInAlipay = order
    // For 啾币, the payment data may contain `&amp;` instead of `&`, which Alipay does not understand.
    const cashierResult = await openAlipay(
      isCoinOrder ? paymentData.replace(/&amp;(?=[a-z_]+=)/g, '&') : paymentData,
    )
    if (orderInAlipay === order) orderInAlipay = undefined
    const outcome = cashierOutcomeOf(cashierResult)
    // Only the service can confirm a payment for 啾币, so the sheet keeps waiting for the service.
    if (outcome === 'paid') return isCoinOrder ? undefined : finishPaidByAlipay(order, isStillOpen())
    if (outcome === 'cancelled') clearUnconfirmedOrder(order)
    if (outcome !== 'pending') markPaymentFailed(order)
    if (!isStillOpen()) return
    awaitingResult.value = outcome === 'pending'
    if (outcome === 'pending') {
      message.value = '支付宝正在确认支付结果'
      if (!isCoinOrder) orderWatch.start(orderApi.value, order)
    } else if (isCoinOrder) {
      message.value = coinOrderTexts[outcome]
      offersWebCashier.value ||= outcome !== 'cancelled'
    } else showToast(outcome === 'cancelled' ? '已取消支付' : '支付失败，请重试')
  }

  /** Ends a purchase that Alipay reports as paid. Does nothing if the service has already confirmed the payment. */
  function finishPaidByAlipay(order: PaymentOrder, isStillOpen: boolean) {
    if (!findUnconfirmedOrder(order)) return
    clearPaidOrder(order)
    if (isStillOpen) close()
    showToast({ title: '支付成功', icon: 'success' })
    events.success()
  }

  const payOnWeb = () =>
    runStep(async () => {
      const order =
        offersWebCashier.value &&
        resumableOrder.value &&
        (await recheckOrFinishOrder(resumableOrder.value, 'h5'))
      if (!order) return
      const page = secureUrl(order.payment_url)
      if (!page) return void (message.value = '当前订单暂未提供网页收银台，请联系客服')
      awaitingResult.value = true
      trackPayment(order)
      const opened = await unlessClosed(openSystemBrowser(page).catch(() => false))
      if (opened !== false) return
      markPaymentFailed(order)
      awaitingResult.value = false
      message.value = '网页收银台暂时无法打开，请稍后重试'
    }, showCannotContinue)

  return {
    isOpen,
    item,
    isForCoins,
    resumableOrder,
    message,
    offersWebCashier,
    busy,
    awaitingResult,
    expired,
    isBlocked,
    secondsLeft,
    open,
    close,
    pay,
    payOnWeb,
  }
}
