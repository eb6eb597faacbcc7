import type { UnwrapRef } from 'vue'
import { serviceReply, isReplyLost, outcomeOf } from '@/api/outcomes'
import { cancelledText, containsAny, networkText, generationNetworkKeywords } from '@/api/failure-keywords'
import type { TrackedRequest, StillWanted } from '@/api/quote'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { hasSuccessCode, replyData, isHttpStatusText, replyText, type ReplyFields } from '@/api/replies'
import type { SendOptions } from '@/composables/send-paid-request'
import type { PaidRequestState } from '@/composables/usePaidRequest'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { offerCredits, type CreationContext } from './useCreationContext'

/** Where something new is begun in a world, for as long as its drawer or a paid request lasts. */
export interface CreationDrawer<Run extends string> {
  /** For everything that is paid for, and for what is said about it. */
  isOpen: StillWanted
  /** One of the drawer's `stepOf`. */
  step: number
  /** What is on its way, also while the drawer is closed. */
  runs: Record<Run, UnwrapRef<PaidRequestState>>
  context: CreationContext
}

export interface CreationRequest<Run extends string, Data = any> {
  run: Run
  /** Of what costs words: the last one is looked for, or asked about, before it is paid for again. */
  paidRequest?: Pick<SendOptions<Data>, 'kind' | 'subject' | 'findResult' | 'isSlow'>
  question?: string
  /** Compared with the balance before anything is sent. */
  price?: number
  send: (paidRequest: TrackedRequest) => Promise<ApiReply<Data>>
  /** Also when the drawer has been closed meanwhile. False when it is not what was asked for. */
  applyResult: (data: ReplyFields<Data>) => boolean | void
  /** What the author gets where the call itself has failed. */
  fallbackResult?: () => ReplyFields<Data>
  /** For a refusal without a reason. */
  refusedText: string
  /** For a call that has failed without a word of the service; left out, what is known of it. */
  failedText?: string
  /** Of a refusal: the words do not suffice. */
  lacksCredits?: (reply: ApiReply) => boolean
  /** What leads to more of them; a question of the drawer's own when left out. */
  topUpQuestion?: (reply: ApiReply) => string
}

export const isPaymentRequired = (reply: ApiReply | undefined) => Number(reply?.code) === 402
export const topUpText = (reply: ApiReply) => `${replyText(reply, '字包不足')}，是否前往充值？`

/** Why the service has not done something; `reply` may also be what a call has rejected with. */
export function reasonIn(reply: ApiReply | Error | undefined, refused: string, failed = '网络错误') {
  const text = replyText(reply as ApiReply, '')
  if (!(reply instanceof Error)) return text || refused
  if (containsAny(text.toLowerCase(), generationNetworkKeywords)) return networkText
  return isHttpStatusText(text) ? failed : text || failed
}

/**
 * What the service itself has said, also by refusing a call. Where it has said nothing, or was never asked since the
 * price was declined, `text` takes the place of technical words, unless the phone has no connection.
 */
export function serviceReplyOr(outcome: ApiReply | ApiError, text: string): ApiReply {
  if (!(outcome instanceof Error)) return outcome as ApiReply
  const { response } = outcome as ApiError
  return (
    (response && serviceReply({ data: null, ...response })) || { msg: navigator.onLine ? text : networkText }
  )
}

/**
 * Has the service make something for a new text, one of a kind at a time. It arrives also while the drawer is closed;
 * whoever has closed it reads no reasons. Resolves with whether it has come.
 */
export async function runCreationRequest<Run extends string, Data>(
  place: CreationDrawer<Run>,
  wanted: CreationRequest<Run, Data>,
): Promise<boolean> {
  const { run, paidRequest, question, price, send, applyResult, fallbackResult, refusedText, failedText } =
    wanted
  const { lacksCredits = isPaymentRequired, topUpQuestion } = wanted
  const { isOpen } = place
  const confirmPrice = async () =>
    (!question || (await showConfirm(question))) &&
    isOpen() &&
    (!price || (await place.context.checkCredits(price)))
  const free = { kind: run, subject: '', isRetryFree: true }
  const reply = await outcomeOf(place.runs[run].request({ ...(paidRequest ?? free), confirmPrice, send }))
  if (!reply) return false
  if (hasSuccessCode(reply) && applyResult(replyData(reply)) !== false) return true

  const spare = reply instanceof Error && !lacksCredits(reply) && isOpen() && fallbackResult?.()
  if (spare) applyResult(spare)
  /** Which the order itself has put into words. */
  const isLost = paidRequest && isReplyLost(reply)
  if (spare && !isLost) return true

  const said = failedText && !isLost ? serviceReplyOr(reply, failedText) : reply
  const message = hasSuccessCode(reply) ? refusedText : reasonIn(said, refusedText)
  void reportFailedRun({
    message,
    isWanted: message === cancelledText ? isOpen : () => place.isOpen(),
    showMessage: () => void (lacksCredits(reply) ? offerCredits(topUpQuestion?.(reply)) : showAlert(message)),
  })
  return Boolean(spare)
}
