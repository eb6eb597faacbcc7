import { isUnanswered } from '@/api/answers'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { accepted, isRefused, readableReason, replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { showAlert } from './dialogs'
import { hasLoginToken } from './login-gates'

interface OutcomeTexts {
  done: string
  /** Told where the service refuses and does not say why. */
  refused: string
  /** Told when no answer came. */
  failed: string
  /** Asked in that case: only the answer may have been lost. */
  isMade?: () => Promise<boolean>
}

/** The reply to a change, also where only that was lost; null when there is none. */
export const replyTo = (request: Promise<ApiReply>, isMade = async () => false): Promise<ApiReply | null> =>
  request.catch(async (failure: ApiError) =>
    isUnanswered(failure) && (await isMade()) ? { code: 200 } : null,
  )

/** Tells how a change went. True when the service has made it. */
export async function tellOutcome(
  request: Promise<ApiReply>,
  { done, refused, failed, isMade }: OutcomeTexts,
): Promise<boolean> {
  const reply = await replyTo(request, isMade)
  if (accepted(reply)) showToast({ title: done, icon: 'success' })
  // That a login has ended is said by the login page.
  else if (hasLoginToken()) showToast(reply ? replyText(reply, refused) : failed)
  return accepted(reply)
}

/**
 * Resolves with the reply to a change that was made; else tells why it was not, and resolves with nothing. `isMade` is
 * asked when no reply has come: only that may have been lost.
 */
export async function madeOrTold(
  request: Promise<ApiReply>,
  words: { refused: string; failed: string },
  isMade?: () => Promise<boolean>,
): Promise<ApiReply | undefined> {
  const reply = await replyTo(request, isMade)
  if (accepted(reply)) return reply!
  // That a login has ended is said by the login page.
  if (hasLoginToken()) void showAlert(reply ? replyText(reply, words.refused) : words.failed)
}

interface Change {
  /** Told where the service refuses and does not say why. */
  refused: string
  /** Told when no answer came; left out, what is known of the connection. */
  failed?: string
  /** Of a reply without a verdict. */
  isYes?: (reply: ApiReply) => boolean
  /**
   * Asked when nobody has said yes or no, since it may have been made all the same. Resolves with undefined while the
   * service cannot be asked either.
   */
  isMade?: () => Promise<boolean | undefined>
  /** Told in that case. */
  unknown?: string
  tell?: (text: string) => unknown
}

export const unknownText = '网络中断，暂时无法确认结果，请稍后查看'

/** The same in a passing text, for what is refused in a failed request as well. */
export async function madeOrSaid(request: Promise<ApiReply>, change: Change): Promise<ApiReply | undefined> {
  const {
    refused,
    failed,
    isYes = accepted,
    isMade = async () => false,
    unknown = unknownText,
    tell = showToast,
  } = change
  const outcome = await request.then(
    (reply) => ({ reply, isMade: !isUnanswered(reply) && isYes(reply) }),
    (failure: ApiError) => ({ reply: failure as ApiReply, isMade: false }),
  )
  const { reply } = outcome
  if (outcome.isMade) return reply
  const isOpen = isUnanswered(reply) || !isRefused(reply)
  const found = isOpen ? await isMade() : false
  if (found) return {}
  // That a login has ended is said by the login page.
  if (!hasLoginToken()) return
  if (found === undefined) tell(unknown)
  else tell((isOpen && failed) || readableReason(reply) || refused)
}
