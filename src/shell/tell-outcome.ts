import { isUnanswered } from '@/api/answers'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { showAlert } from './dialogs'
import { hasLoginToken } from './login-gates'

interface OutcomeTexts {
  done: string
  /** Told where the service refuses and does not say why. */
  refused: string
  /** Told when no answer came. */
  failed: string
}

/** Tells how a change went. True when the service has made it. */
export async function tellOutcome(
  request: Promise<ApiReply>,
  { done, refused, failed }: OutcomeTexts,
): Promise<boolean> {
  const reply = await request.catch(() => null)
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
  isMade = async () => false,
): Promise<ApiReply | undefined> {
  const reply = await request.catch(async (failure: ApiError) =>
    isUnanswered(failure) && (await isMade()) ? { code: 200 } : null,
  )
  if (accepted(reply)) return reply!
  // That a login has ended is said by the login page.
  if (hasLoginToken()) void showAlert(reply ? replyText(reply, words.refused) : words.failed)
}
