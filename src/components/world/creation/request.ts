import type { UnwrapRef } from 'vue'
import { serviceReply, isReplyLost, outcomeOf } from '@/api/outcomes'
import { cancelledText, containsAny, networkText, generationNetworkKeywords } from '@/api/failure-keywords'
import type { RequestTracker, IsWanted } from '@/api/quote'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { hasSuccessCode, replyData, isHttpStatusText, replyText, type ReplyFields } from '@/api/replies'
import type { SendOptions } from '@/composables/send-paid-request'
import type { PaidRequestState } from '@/composables/usePaidRequest'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { offerCredits, type CreationContext } from './useCreationContext'

/**
 * The state that the drawers for new stories and for new chapters have in common. It is kept when the drawer closes,
 * so that a paid result that arrives later is not lost.
 */
export interface CreationDrawer<RequestName extends string> {
  /**
   * Returns false once the drawer was closed. When the drawer opens again, a new function is set here, and the old
   * one still returns false. So a request that keeps the old function can tell that the drawer was closed meanwhile.
   */
  isOpen: IsWanted
  /** The number of the current step. Each drawer lists its steps in an object named `stepNumbers`. */
  step: number
  /** The state of each kind of request. Requests continue while the drawer is closed. */
  requests: Record<RequestName, UnwrapRef<PaidRequestState>>
  /** The user's credits, avatar and pen name, and the name of the world. */
  context: CreationContext
}

export interface CreationRequest<RequestName extends string, Data = any> {
  /** The name of the request. Its state is stored under this name in the drawer's `requests`. */
  requestName: RequestName
  /**
   * Set for requests that cost credits. If a reply is lost, the next attempt first looks for the result, or asks the
   * user whether to pay again.
   */
  paidRequestOptions?: Pick<SendOptions<Data>, 'kind' | 'subject' | 'findResult' | 'isSlow'>
  question?: string
  /** The price in credits. If the user has fewer, nothing is sent. */
  price?: number
  send: (paidRequest: RequestTracker) => Promise<ApiReply<Data>>
  /** Stores the result, even if the user has closed the drawer meanwhile. Returns false if the result is unusable. */
  applyResult: (data: ReplyFields<Data>) => boolean | void
  /** Returns a result that the app makes by itself if the request fails, such as simple titles. */
  fallbackResult?: () => ReplyFields<Data>
  /** Shown if the service refuses without giving a reason, or if its result is unusable. */
  refusedText: string
  /** Shown if the request fails without a reply of the service. By default the error's own text is shown. */
  noReplyText?: string
  /**
   * Returns whether the service has refused because the user has too few credits. By default, a refusal with code 402
   * means this.
   */
  lacksCredits?: (reply: ApiReply) => boolean
  /** The question that offers the user to buy credits. If it is missing, `offerCredits` uses its own. */
  topUpQuestion?: (reply: ApiReply) => string
}

export const isPaymentRequired = (reply: ApiReply | undefined) => Number(reply?.code) === 402
export const topUpQuestionFor = (reply: ApiReply) => `${replyText(reply, '字包不足')}，是否前往充值？`

/** Returns the text that tells the user what went wrong. `reply` is a refusal, or the error of a rejected call. */
export function failureReason(
  reply: ApiReply | Error | undefined,
  refusedText: string,
  noReplyText = '网络错误',
) {
  const text = replyText(reply as ApiReply, '')
  if (!(reply instanceof Error)) return text || refusedText
  if (containsAny(text.toLowerCase(), generationNetworkKeywords)) return networkText
  return isHttpStatusText(text) ? noReplyText : text || noReplyText
}

/**
 * Returns the service's reply. A refusal may arrive as an error that contains this reply.
 *
 * If the service has not replied, returns a reply with the message `text`, or with a message about the connection if
 * the phone is offline.
 */
export function serviceReplyOr(outcome: ApiReply | ApiError, text: string): ApiReply {
  if (!(outcome instanceof Error)) return outcome as ApiReply
  const { response } = outcome as ApiError
  return (
    (response && serviceReply({ data: null, ...response })) || {
      msg: navigator.onLine ? text : networkText,
    }
  )
}

/**
 * Lets the service generate something for a new story or chapter. Each kind of request runs only once at a time.
 *
 * The result is stored even if the user has closed the drawer, but errors are only shown while it is open. Resolves
 * with true if there is a result.
 */
export async function runCreationRequest<RequestName extends string, Data>(
  drawer: CreationDrawer<RequestName>,
  options: CreationRequest<RequestName, Data>,
): Promise<boolean> {
  const {
    requestName,
    paidRequestOptions,
    question,
    price,
    send,
    applyResult,
    fallbackResult,
    refusedText,
    noReplyText,
  } = options
  const { lacksCredits = isPaymentRequired, topUpQuestion } = options
  const { isOpen } = drawer
  const confirmPrice = async () =>
    (!question || (await showConfirm(question))) &&
    isOpen() &&
    (!price || (await drawer.context.checkOrOfferCredits(price)))
  const freeRequest = { kind: requestName, subject: '', isRetryFree: true }
  const reply = await outcomeOf(
    drawer.requests[requestName].sendPaid({ ...(paidRequestOptions ?? freeRequest), confirmPrice, send }),
  )
  if (!reply) return false
  // The user has declined to create the story or chapter again after a lost reply.
  if (!paidRequestOptions && reply.message === cancelledText) return false
  if (hasSuccessCode(reply) && applyResult(replyData(reply)) !== false) return true

  const fallback = reply instanceof Error && !lacksCredits(reply) && isOpen() && fallbackResult?.()
  if (fallback) applyResult(fallback)
  /**
   * Whether the reply to a paid request was lost. The error then already contains a message from `sendPaidRequest`,
   * which is shown instead of `noReplyText`.
   */
  const isLost = paidRequestOptions && isReplyLost(reply)
  if (fallback && !isLost) return true

  const reportedReply = noReplyText && !isLost ? serviceReplyOr(reply, noReplyText) : reply
  const message = hasSuccessCode(reply) ? refusedText : failureReason(reportedReply, refusedText)
  void reportFailedRun({
    message,
    // Closing the drawer can cancel a request. The user is not told about this, even if the drawer is open again by
    // now. All other failures are reported if the drawer is open.
    isWanted: message === cancelledText ? isOpen : () => drawer.isOpen(),
    showMessage: () => void (lacksCredits(reply) ? offerCredits(topUpQuestion?.(reply)) : showAlert(message)),
  })
  return Boolean(fallback)
}
