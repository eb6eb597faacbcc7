import type { ApiError, ApiReply } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'

/**
 * Resolves with the reply to a change that was made; else tells why it was not, and resolves with nothing. `isMade` is
 * asked when no reply has come: only that may have been lost.
 */
export async function madeOrTold(
  request: Promise<ApiReply>,
  words: { refused: string; failed: string },
  isMade = async () => false,
): Promise<ApiReply | undefined> {
  const reply = await request.catch(async ({ response }: ApiError) =>
    !response && (await isMade()) ? { code: 200 } : null,
  )
  if (accepted(reply)) return reply!
  // That a login has ended is said by the login page.
  if (hasLoginToken()) void showAlert(reply ? replyText(reply, words.refused) : words.failed)
}
