import { containsAny, reviewRefusalWords } from '@/api/failure-words'
import type { StillWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { accepted, isRefused, replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { tellFailedRun } from '@/shell/failed-run'
import { offerPurchase } from '@/shell/purchase-prompts'

interface Judgement<T> {
  what: '审稿' | '智选'
  send: () => Promise<ApiReply | undefined>
  /** Undefined for a reply that holds nothing to show. */
  read: (reply: ApiReply | undefined) => T | undefined
  isWanted: StillWanted
}

/** The service's second way to say yes. */
const otherSuccess = 280

/** Asks for a judgement that costs words. When none has come, its author has been told why. */
export async function askJudgement<T>({ what, send, read, isWanted }: Judgement<T>): Promise<T | undefined> {
  const reply = await send().catch(() => undefined)
  const isYes = accepted(reply) || Number(reply?.code) === otherSuccess
  const judgement = isYes || !isRefused(reply) ? read(reply) : undefined
  if (judgement) return judgement
  const message = isYes ? '' : replyText(reply, '')
  const say = () => tellRefusal(what, isYes ? undefined : reply, message)
  await tellFailedRun({ message, words: { words: [], member: [] }, isWanted, say })
  return undefined
}

/** The purchases that a refusal may lead to are asked for in words of their own. */
function tellRefusal(what: string, refusal: ApiReply | undefined, message: string) {
  const code = Number(refusal?.code)
  const { words, member } = reviewRefusalWords
  if (code === 402 || (code === 400 && containsAny(message, words))) {
    const text = code === 402 ? `字数不足，AI${what}需要500字。是否前往充值？` : message
    void offerPurchase(text, { title: '字数不足', confirmText: '去购买' })
  } else if (code === 403 || containsAny(message, member))
    void offerPurchase(message || '该功能需要开通会员才能使用', { title: '权限不足' })
  else showToast(message || (isRefused(refusal) ? `${what}失败` : `${what}失败，请重试`))
}
