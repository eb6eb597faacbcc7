import { answerIn } from '@/api/answers'
import { containsAny } from '@/api/failure-words'
import { requestPaid } from '@/api/paid-request'
import type { StillWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { accepted, isRefused, replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { tellFailedRun } from '@/shell/failed-run'
import { offerPurchase } from '@/shell/purchase-prompts'
import type { VersionedText } from './versioned-text'

interface Judgement<T> {
  what: '审稿' | '智选'
  subject: VersionedText
  action: string
  /** What is judged. */
  about: object
  /** Undefined for a reply that holds nothing to show. */
  read: (reply: ApiReply | undefined) => T | undefined
  isWanted: StillWanted
}

/** The service's second way to say yes. */
const otherSuccess = 280

/** What the service says is read whatever its status. */
const ask = async ({ subject, action, about }: Judgement<unknown>): Promise<ApiReply | undefined> =>
  answerIn(await requestPaid(`${subject.file}?action=${action}`, { ...subject.named(), ...about }))

/** Asks for a judgement that costs words. When none has come, its author has been told why. */
export async function askJudgement<T>(asked: Judgement<T>): Promise<T | undefined> {
  const reply = await ask(asked).catch(() => undefined)
  const isYes = accepted(reply) || Number(reply?.code) === otherSuccess
  const refusal = !isYes && isRefused(reply) ? reply : undefined
  const judgement = refusal ? undefined : asked.read(reply)
  if (judgement) return judgement
  const message = isYes ? '' : replyText(reply, '')
  const fallback = refusal ? '失败' : reply ? asked.subject.unreadableText : '失败，请重试'
  const say = () => tellRefusal(asked, Number(refusal?.code), message, fallback)
  await tellFailedRun({ message, isWanted: asked.isWanted, say })
  return undefined
}

/** The purchases that a refusal may lead to are asked for in words of their own. */
function tellRefusal({ what, subject }: Judgement<unknown>, code: number, message: string, fallback: string) {
  const { words, member } = subject.purchaseWords
  if (code === 402 || (code === 400 && containsAny(message, words))) {
    const text = code === 402 ? `字数不足，AI${what}需要500字。是否前往充值？` : message
    void offerPurchase(text, { title: '字数不足', confirmText: '去购买' })
  } else if (code === 403 || containsAny(message, member))
    void offerPurchase(message || '该功能需要开通会员才能使用', { title: '权限不足' })
  else showToast(message || what + fallback)
}
