import { outcomeOf } from '@/api/outcomes'
import { containsAny } from '@/api/failure-keywords'
import { postPaidCall } from '@/api/paid-request'
import type { IsWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, isHttpStatusText, isRefused, replyText } from '@/api/replies'
import type { PaidRequest } from '@/composables/create-paid-request'
import type { PaidRequestState } from '@/composables/usePaidRequest'
import { showToast } from '@/platform/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { offerPurchase } from '@/shell/purchase-prompts'
import type { JudgementKind, VersionedTextRules } from './versioned-text'

interface JudgementRequest<T> {
  kind: JudgementKind
  textRules: VersionedTextRules
  action: string
  /** The fields of the request that say which texts AI has to judge. */
  fields: object
  /** Returns undefined if the reply contains nothing that can be shown. */
  read: (reply: ApiReply) => T | undefined
  sendPaid: PaidRequestState['sendPaid']
  /** Asks the user about the price. Resolves with true at once if a button has already shown the price. */
  confirmPrice: () => Promise<boolean>
  isWanted: IsWanted
}

/** Some endpoints reply with this code instead of 200 after a success. */
const otherSuccessCode = 280

/** Sends the request to AI. If the service refuses it, resolves with the refusal, so that the reason can be shown. */
async function sendRequest(
  { textRules, action, fields }: JudgementRequest<unknown>,
  paidRequest: PaidRequest,
): Promise<ApiReply> {
  const reply = await postPaidCall(
    `${textRules.endpointFile}?action=${action}`,
    { ...textRules.idFields(), ...fields },
    paidRequest,
  )
  return Number(reply.code) === otherSuccessCode ? { ...reply, code: 200 } : reply
}

/**
 * Lets AI review a text or compare two versions, which costs credits. If this fails, the user is told why, and the
 * function returns undefined.
 */
export async function requestJudgement<T>(options: JudgementRequest<T>): Promise<T | undefined> {
  const { textRules, action, confirmPrice, isWanted } = options
  const pendingReply = options.sendPaid({
    kind: `${textRules.endpointFile}:${action}`,
    subject: Object.values(textRules.idFields()).join(),
    confirmPrice,
    send: (paidRequest) => sendRequest(options, paidRequest),
  })
  const reply = await outcomeOf(pendingReply)
  if (!reply) return undefined
  const refusal = isRefused(reply) ? reply : undefined
  const judgement = refusal ? undefined : options.read(reply)
  if (judgement) return judgement
  const serviceText = isSuccess(reply) ? '' : replyText(reply, '')
  const message = isHttpStatusText(serviceText) ? '' : serviceText
  const messageEnding = refusal
    ? '失败'
    : reply instanceof Error
      ? '失败，请重试'
      : textRules.unreadableEnding
  const showMessage = () => reportFailure(options, Number(refusal?.code), message, messageEnding)
  await reportFailedRun({ message, isWanted, showMessage })
  return undefined
}

/** Tells the user why there is no result. If credits or a membership are missing, offers to buy them. */
function reportFailure(
  { kind, textRules }: JudgementRequest<unknown>,
  code: number,
  message: string,
  messageEnding: string,
) {
  const { credits, membership } = textRules.purchaseKeywords[kind]
  if (code === 402 || (code === 400 && containsAny(message, credits))) {
    const text = code === 402 ? `字数不足，AI${kind}需要500字。是否前往充值？` : message
    void offerPurchase(text, { title: '字数不足', confirmText: '去购买' })
  } else if (code === 403 || containsAny(message, membership))
    void offerPurchase(message || '该功能需要开通会员才能使用', { title: '权限不足' })
  else showToast(message || kind + messageEnding)
}
