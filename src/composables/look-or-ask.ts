import { isUnanswered } from '@/api/answers'
import { cancelledText } from '@/api/failure-words'
import type { StillWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { showConfirm } from '@/shell/dialogs'
import { watchLogin } from '@/shell/login-gates'

const question = '上次可能已经提交，再次提交可能重复。仍要继续吗？'

/**
 * What has come of something that got no answer, before it is sent again. Where its records cannot tell, being refused
 * or not `known` from before, its author decides: this rejects if they would rather not, or have left, and while nobody
 * answers.
 */
export async function lookOrAsk<Found>(
  known: unknown,
  look: () => Promise<Found>,
  isWanted?: StillWanted,
): Promise<Found | undefined> {
  const isToldByLogin = watchLogin()
  try {
    if (known) return await look()
  } catch (reason) {
    const failure = reason as ApiReply
    if (isUnanswered(failure) || isToldByLogin(failure)) throw reason
  }
  if (await showConfirm(question, { confirmText: '继续提交', isWanted })) return undefined
  throw new Error(cancelledText)
}
