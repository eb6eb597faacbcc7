import { cancelledText } from '@/api/failure-keywords'
import { isReplyLost, isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, isRefused, readableReason } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { trackLoginExpiry } from './login-gates'

export interface OutcomeOptions {
  /** Toast after a success. Leave it out if the page itself shows the success. */
  successText?: string
  /** Shown if the service refuses the change without a reason. */
  refusalText: string
  /** Shown if no reply arrives. By default, the user sees the message of the network error. */
  noReplyText?: string
  /** Whether a reply means that the change was made. Needed if the reply has no success code. */
  isAccepted?: (reply: ApiReply) => boolean
  /**
   * Called if it is unknown whether the change was made, for example because the reply was lost. Loads the data again
   * to find out. Resolves with undefined if that fails as well.
   */
  checkDone?: () => Promise<boolean | undefined>
  /** Shown if `checkDone` could not find out whether the change was made. */
  unknownOutcomeText?: string
  /**
   * Shows why the change was not made. By default a toast; pass `showAlert` for texts that the user must not miss.
   */
  showMessage?: (text: string) => unknown
}

export const defaultUnknownText = '网络中断，暂时无法确认结果，请稍后查看'

/**
 * Waits for a request that changes something, and tells the user how it ended. Shows nothing if the user has declined
 * to send the request.
 *
 * Resolves with the reply if the change was made, or with an empty object if it was made but its reply was lost.
 * Resolves with undefined if the change was not made, or if this could not be found out.
 */
export async function reportOutcome<Data>(
  request: Promise<ApiReply<Data>>,
  {
    successText,
    refusalText,
    noReplyText,
    isAccepted = isSuccess,
    checkDone = async () => false,
    unknownOutcomeText = defaultUnknownText,
    showMessage = showToast,
  }: OutcomeOptions,
): Promise<ApiReply<Data> | undefined> {
  const hasLoginExpired = trackLoginExpiry()
  const outcome = await outcomeOf(request)
  if (outcome?.message === cancelledText) return
  const isLost = isReplyLost(outcome)
  const hasNoVerdict = isLost || !isRefused(outcome)
  const isConfirmed = !(outcome instanceof Error) && !isLost && isAccepted(outcome)
  // The change may have been made if the reply was lost or is unclear. After an HTTP error such as 400, it was not
  // made.
  const mayBeDone = isOutcomeUnknown(outcome) || (hasNoVerdict && !outcome.response)
  const isDone = isConfirmed || (mayBeDone && (await checkDone()))
  if (isDone) {
    if (successText) showToast({ title: successText, icon: 'success' })
    return isConfirmed ? outcome : {}
  }
  if (hasLoginExpired(outcome)) return
  if (isDone === undefined) showMessage(unknownOutcomeText)
  else showMessage((hasNoVerdict && noReplyText) || readableReason(outcome) || refusalText)
}
