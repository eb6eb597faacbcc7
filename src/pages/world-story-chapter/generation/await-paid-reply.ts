import { isNotRefused, isReplyLost, mayBeCharged, outcomeOf } from '@/api/outcomes'
import type { IsWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { replyData, type ReplyFields } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { handleRunRefusal } from './show-paid-refusal'

/** The reply to a request that costs credits. Without a result it has `reportFailure`, which tells the user why. */
type PaidReply<Data> =
  | { data: ReplyFields<Data> }
  | { isLost: boolean; mayBeCharged: boolean; reportFailure: (isWanted: IsWanted) => void }

/**
 * Waits for the reply to a paid request. `failedText` is the message for the user if the service gives no reason for a
 * failure, and `lostText` returns the message if no reply arrives.
 */
export async function awaitPaidReply<Data>(
  request: Promise<ApiReply<Data>>,
  { failedText, lostText }: { failedText: string; lostText: () => string },
): Promise<PaidReply<Data>> {
  const reply = await outcomeOf(request)
  const isLost = isReplyLost(reply)
  if (isNotRefused(reply)) return { data: replyData(reply) }
  return {
    isLost,
    mayBeCharged: mayBeCharged(reply),
    reportFailure(isWanted) {
      // The user needs no message if the login has expired: the login page has opened and says so.
      if (!isWanted() || !hasLoginToken()) return
      void (isLost ? showAlert(lostText()) : handleRunRefusal(reply, isWanted, failedText))
    },
  }
}
