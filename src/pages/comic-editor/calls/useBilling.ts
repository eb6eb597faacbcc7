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
import { paymentStoreFor, type PaymentStore } from './payment'
import { cancelledError, usePriceQuestions, type BilledKind } from './usePriceQuestions'

interface BilledOptions {
  /** `quantity` and `billingAction` are shown in the price question if the service's quote does not contain them. */
  quantity?: number
  billingAction?: BilledKind
  /**
   * Called right before the paid request is sent, when the user has agreed to the price. A retry after a failed
   * attempt does not ask the user again.
   */
  onAgreed?: () => void
  /**
   * Called each time the request has to wait: either for the reply of the service, or for the user's answer to a
   * question, such as whether they accept the price.
   */
  onWaitingFor?: (awaited: 'service' | 'user') => void
  /**
   * Returns false once the result is no longer needed. The user is then not asked to agree to the price, and a dialog
   * that already asks this is closed.
   */
  isWanted?: () => boolean
}
interface BilledBody {
  project_id?: Id
  page_id?: Id
  shot_id?: Id
  [field: string]: unknown
}

/**
 * Returns the key under which the token that proves a payment is stored. The key does not contain the texts of the
 * request, so that the user can correct a refused text and try again with the same token.
 */
const paymentKey = (action: string, { project_id, page_id, shot_id }: BilledBody) =>
  [project_id, action, page_id, shot_id].join(':')

/**
 * Whether the service rejects the token that proves the payment, because it has expired or was used by an earlier
 * request. After any other refusal, the token is still valid for the next attempt.
 */
const isTokenRejected = ({ code, message }: ComicFailure) =>
  Number(code) === 409 ||
  (message.includes(comicChargeKeyword) && containsAny(message, invalidChargeKeywords))

/**
 * Sends a request with the token that proves its payment. The token stays stored until the service has accepted the
 * request, so that a retry is not charged again.
 */
async function sendWithToken(paymentStore: PaymentStore, action: string, body: BilledBody) {
  try {
    const reply = await callComicAction(action, body)
    if (!reply?.need_confirm && !reply?.need_prev_shot) paymentStore.clear()
    return reply
  } catch (reason) {
    const failure = reason as ComicFailure
    if (isReplyLost(failure)) throw Object.assign(failure, { message: maybeChargedText })
    if (!isTokenRejected(failure)) throw failure
    // An earlier attempt may have used the payment token (the proof that the user has paid). Perhaps that attempt was
    // successful, and only its reply was lost. `isReplyLost` makes the caller look for its result.
    paymentStore.clear()
    throw Object.assign(failure, { isReplyLost: true })
  }
}

/** Sends requests that cost credits, after the user has agreed to the price. */
export function useBilling() {
  const isStillWanted = useStillWanted()
  const { confirmAndPay, ...questionState } = usePriceQuestions()

  /**
   * Sends an action that costs credits. The service first replies with a price. When the user has agreed to it, the
   * action is sent again with a token that proves the payment. If a token is left from a failed attempt, the user is
   * not asked. Rejects with 已取消 if the user declines.
   */
  async function callBilledComicAction<Data = any>(
    action: string,
    body: BilledBody,
    options: BilledOptions = {},
  ): Promise<Data> {
    const { quantity = 1, billingAction = 'shot', onAgreed, onWaitingFor } = options
    const isWanted = () => isStillWanted() && options.isWanted?.() !== false
    const hasToken = 'billing_token' in body
    if (!hasToken && !isWanted()) throw cancelledError()
    const key = paymentKey(action, body)
    const paymentStore = paymentStoreFor(key)
    onWaitingFor?.('service')
    const reply = await (hasToken ? sendWithToken(paymentStore, action, body) : callComicAction(action, body))
    const isQuestion = reply?.need_confirm || reply?.need_billing_confirm
    if (!isQuestion) return reply
    if (!isWanted()) throw cancelledError()
    onWaitingFor?.('user')
    if (reply.need_confirm) {
      if (!(await showConfirm(reply.message || '确定要继续吗？'))) throw cancelledError()
      return callBilledComicAction(action, { ...body, confirmed: true }, options)
    }
    let billing_token = paymentStore.token()
    if (!billing_token) {
      const defaults = { billingAction, quantity }
      billing_token = await confirmAndPay(key, reply.billing ?? {}, defaults, isWanted)
      paymentStore.store(billing_token)
    }
    onAgreed?.()
    return callBilledComicAction(action, { ...body, billing_token }, options)
  }

  return {
    callBilledComicAction,
    /**
     * Deletes the stored token that proves the payment for a request. Call this if the reply was lost but the result
     * was found: the token has been used, and cannot pay for another request.
     */
    discardUsedPayment: (action: string, body: BilledBody) =>
      paymentStoreFor(paymentKey(action, body)).clear(),
    ...questionState,
  }
}

export type Billing = ReturnType<typeof useBilling>
