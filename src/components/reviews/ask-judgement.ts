import { outcomeOf } from '@/api/outcomes'
import { containsAny } from '@/api/failure-keywords'
import { postPaidCall } from '@/api/paid-request'
import type { StillWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, isHttpStatusText, isRefused, replyText } from '@/api/replies'
import type { PaidRequest } from '@/composables/create-paid-request'
import type { PaidRequestState } from '@/composables/usePaidRequest'
import { showToast } from '@/platform/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { offerPurchase } from '@/shell/purchase-prompts'
import type { JudgementKind, VersionedText } from './versioned-text'

interface Judgement<T> {
  what: JudgementKind
  subject: VersionedText
  action: string
  /** What is judged. */
  about: object
  /** Undefined for a reply that holds nothing to show. */
  read: (reply: ApiReply) => T | undefined
  request: PaidRequestState['request']
  /** Asks about the price, where nothing has named it yet. */
  agree: () => Promise<boolean>
  isWanted: StillWanted
}

/** The service's second way to say yes. */
const otherSuccess = 280

/** What the service says is read whatever its status. */
async function ask(
  { subject, action, about }: Judgement<unknown>,
  paidRequest: PaidRequest,
): Promise<ApiReply> {
  const reply = await postPaidCall(
    `${subject.file}?action=${action}`,
    { ...subject.idFields(), ...about },
    paidRequest,
  )
  return Number(reply.code) === otherSuccess ? { ...reply, code: 200 } : reply
}

/** Asks for a judgement that costs words. When none has come, its author has been told why. */
export async function askJudgement<T>(asked: Judgement<T>): Promise<T | undefined> {
  const { subject, action, agree: confirmPrice, isWanted } = asked
  const answer = asked.request({
    kind: `${subject.file}:${action}`,
    subject: Object.values(subject.idFields()).join(),
    confirmPrice,
    send: (paidRequest) => ask(asked, paidRequest),
  })
  const reply = await outcomeOf(answer)
  if (!reply) return undefined
  const refusal = isRefused(reply) ? reply : undefined
  const judgement = refusal ? undefined : asked.read(reply)
  if (judgement) return judgement
  const said = isSuccess(reply) ? '' : replyText(reply, '')
  const message = isHttpStatusText(said) ? '' : said
  const fallback = refusal ? '失败' : reply instanceof Error ? '失败，请重试' : subject.unreadableMessage
  const showMessage = () => tellRefusal(asked, Number(refusal?.code), message, fallback)
  await reportFailedRun({ message, isWanted, showMessage })
  return undefined
}

/** The purchases that a refusal may lead to are asked for in words of their own. */
function tellRefusal({ what, subject }: Judgement<unknown>, code: number, message: string, fallback: string) {
  const { credits, membership } = subject.purchaseKeywords[what]
  if (code === 402 || (code === 400 && containsAny(message, credits))) {
    const text = code === 402 ? `字数不足，AI${what}需要500字。是否前往充值？` : message
    void offerPurchase(text, { title: '字数不足', confirmText: '去购买' })
  } else if (code === 403 || containsAny(message, membership))
    void offerPurchase(message || '该功能需要开通会员才能使用', { title: '权限不足' })
  else showToast(message || what + fallback)
}
