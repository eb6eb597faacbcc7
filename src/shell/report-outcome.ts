import { isReplyLost, isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, isRefused, readableReason } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { trackLoginExpiry } from './login-gates'

export interface OutcomeOptions {
  /** Told in passing once it is made; left out where the page says so itself. */
  successText?: string
  /** Told where the service refuses and does not say why. */
  refusalText: string
  /** Told when no answer came; left out, what is known of the connection. */
  noReplyText?: string
  /** Of a reply without a verdict. */
  isAccepted?: (reply: ApiReply) => boolean
  /**
   * Asked when nobody has said yes or no, since it may have been made all the same. Resolves with undefined while the
   * service cannot be asked either.
   */
  checkDone?: () => Promise<boolean | undefined>
  /** Told in that case. */
  unknownOutcomeText?: string
  /** How its user hears why it was not made: in passing, unless it has to be read. */
  showMessage?: (text: string) => unknown
}

export const defaultUnknownText = '网络中断，暂时无法确认结果，请稍后查看'

/**
 * Resolves with the reply to a change that was made, an empty one where only that was lost. Else tells why it was not
 * made, and resolves with nothing.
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
  const isToldByLogin = trackLoginExpiry()
  const outcome = await outcomeOf(request)
  const isLost = isReplyLost(outcome)
  const isOpen = isLost || !isRefused(outcome)
  const hasSaidYes = !(outcome instanceof Error) && !isLost && isAccepted(outcome)
  // Some refusals are a status alone.
  const mayBeMade = isOutcomeUnknown(outcome) || (isOpen && !outcome.response)
  const found = hasSaidYes || (mayBeMade && (await checkDone()))
  if (found) {
    if (successText) showToast({ title: successText, icon: 'success' })
    return hasSaidYes ? outcome : {}
  }
  if (isToldByLogin(outcome)) return
  if (found === undefined) showMessage(unknownOutcomeText)
  else showMessage((isOpen && noReplyText) || readableReason(outcome) || refusalText)
}
