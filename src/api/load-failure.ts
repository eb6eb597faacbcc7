import { isForbiddenOrGone, successTextPattern } from './outcomes'
import { unavailableArticleKeywords, containsAny } from './failure-keywords'
import type { ApiError, ApiReply } from './records/reply'
import { readableReason } from './replies'

/**
 * Returns why something could not be loaded. `reason` is the message of the service, or empty if there is none that
 * users can read. If `isFinal` is true, a retry is pointless.
 */
export function describeLoadFailure(outcome: ApiReply | ApiError) {
  // If there was no response, the message of the error comes from the app and not from the service, so it is left
  // out.
  const message = outcome instanceof Error && !outcome.response ? '' : readableReason(outcome)
  const reason = successTextPattern.test(message) ? '' : message
  return { reason, isFinal: isForbiddenOrGone(outcome) || containsAny(reason, unavailableArticleKeywords) }
}
