import { isForbiddenOrGone, successText } from './outcomes'
import { unavailableArticleKeywords, containsAny } from './failure-keywords'
import type { ApiError, ApiReply } from './records/reply'
import { readableReason } from './replies'

/** Why something is not shown: in the service's own words, if any, and whether asking again is in vain. */
export function describeLoadFailure(outcome: ApiReply | ApiError) {
  // What did not come back has no words of the service.
  const said = outcome instanceof Error && !outcome.response ? '' : readableReason(outcome)
  const reason = successText.test(said) ? '' : said
  return { reason, isFinal: isForbiddenOrGone(outcome) || containsAny(reason, unavailableArticleKeywords) }
}
