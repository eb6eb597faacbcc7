import { isNotRefused, isReplyLost, mayBeCharged, outcomeOf } from '@/api/outcomes'
import type { StillWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { replyData, type ReplyFields } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { handleRunRefusal } from './handle-run-refusal'

/** What comes of a request that costs words: the data of its reply, or why there is none. */
type Answer<Data> =
  { data: ReplyFields<Data> } | { isLost: boolean; mayBePaid: boolean; tell: (isWanted: StillWanted) => void }

/** `lostText` is told where the service has not answered. */
export async function askForRun<Data>(
  request: Promise<ApiReply<Data>>,
  lostText: () => string,
): Promise<Answer<Data>> {
  const reply = await outcomeOf(request)
  const isLost = isReplyLost(reply)
  if (isNotRefused(reply)) return { data: replyData(reply) }
  return {
    isLost,
    mayBePaid: mayBeCharged(reply),
    tell(isWanted) {
      // That a login has ended is said by the login page.
      if (!isWanted() || !hasLoginToken()) return
      void (isLost ? showAlert(lostText()) : handleRunRefusal(reply, isWanted))
    },
  }
}
