import { isReplyLost } from '@/api/outcomes'
import {
  comicChargeKeyword,
  containsAny,
  maybeChargedText,
  invalidChargeKeywords,
} from '@/api/failure-keywords'
import type { Id } from '@/api/records/reply'
import { useStillWanted } from '@/composables/useStillWanted'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction, type ComicFailure } from './comic-action'
import { paymentFor, type Payment } from './payment'
import { cancelled, usePriceQuestions, type BilledKind } from './usePriceQuestions'

interface BilledOptions {
  /** Both count where the service does not say. */
  quantity?: number
  billingAction?: BilledKind
  /** The user has agreed to the price, and the order goes out. */
  onAgreed?: () => void
  /** Whom it waits for from now on. */
  onWaitingFor?: (of: 'service' | 'author') => void
  /** Asked before anything is sent, and while its price waits for a yes. */
  isWanted?: () => boolean
}
interface BilledBody {
  project_id?: Id
  page_id?: Id
  shot_id?: Id
  [field: string]: unknown
}

/** What is paid for, whatever its author has typed for it. */
const nameOf = (action: string, { project_id, page_id, shot_id }: BilledBody) =>
  [project_id, action, page_id, shot_id].join(':')

/** An earlier try has used the payment, or its time is over. Any other refusal leaves it to its author. */
const isVoid = ({ code, message }: ComicFailure) =>
  Number(code) === 409 ||
  (message.includes(comicChargeKeyword) && containsAny(message, invalidChargeKeywords))

/** The payment is kept until the service has taken its order. */
async function sendPaid(payment: Payment, action: string, body: BilledBody) {
  try {
    const reply = await callComicAction(action, body)
    if (!reply?.need_confirm && !reply?.need_prev_shot) payment.settle()
    return reply
  } catch (reason) {
    const failure = reason as ComicFailure
    if (isReplyLost(failure)) throw Object.assign(failure, { message: maybeChargedText })
    if (!isVoid(failure)) throw failure
    // What an earlier try has ordered with it is there to be found.
    payment.settle()
    throw Object.assign(failure, { isReplyLost: true })
  }
}

/** Orders that cost words. */
export function useBilling() {
  const isStillWanted = useStillWanted()
  const { askPrice, ...sheet } = usePriceQuestions()

  /** Sends an action that costs words, once its author has agreed. Rejects with "已取消" when they have not. */
  async function callBilledComicAction<Data = any>(
    action: string,
    body: BilledBody,
    options: BilledOptions = {},
  ): Promise<Data> {
    const { quantity = 1, billingAction = 'shot', onAgreed, onWaitingFor } = options
    const isWanted = () => isStillWanted() && options.isWanted?.() !== false
    const isPaid = 'billing_token' in body
    if (!isPaid && !isWanted()) throw cancelled()
    const name = nameOf(action, body)
    const payment = paymentFor(name)
    onWaitingFor?.('service')
    const reply = await (isPaid ? sendPaid(payment, action, body) : callComicAction(action, body))
    const isQuestion = reply?.need_confirm || reply?.need_billing_confirm
    if (!isQuestion) return reply
    if (!isWanted()) throw cancelled()
    onWaitingFor?.('author')
    if (reply.need_confirm) {
      if (!(await showConfirm(reply.message || '确定要继续吗？'))) throw cancelled()
      return callBilledComicAction(action, { ...body, confirmed: true }, options)
    }
    let billing_token = payment.token()
    if (!billing_token) {
      const usual = { action: billingAction, quantity }
      billing_token = await askPrice(name, reply.billing ?? {}, usual, isWanted)
      payment.keep(billing_token)
    }
    onAgreed?.()
    return callBilledComicAction(action, { ...body, billing_token }, options)
  }

  return {
    callBilledComicAction,
    /** For an order without an answer that was found: it has been taken. */
    clearPayment: (action: string, body: BilledBody) => paymentFor(nameOf(action, body)).settle(),
    ...sheet,
  }
}

export type Billing = ReturnType<typeof useBilling>
