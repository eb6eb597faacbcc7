import { isReplyLost, isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, isRefused, readableReason } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { watchLogin } from './login-gates'

export interface Change {
  /** Told in passing once it is made; left out where the page says so itself. */
  done?: string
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
  /** How its user hears why it was not made: in passing, unless it has to be read. */
  tell?: (text: string) => unknown
}

export const unknownText = '网络中断，暂时无法确认结果，请稍后查看'

/**
 * Resolves with the reply to a change that was made, an empty one where only that was lost. Else tells why it was not
 * made, and resolves with nothing.
 */
export async function reportOutcome<Data>(
  request: Promise<ApiReply<Data>>,
  {
    done,
    refused,
    failed,
    isYes = isSuccess,
    isMade = async () => false,
    unknown = unknownText,
    tell = showToast,
  }: Change,
): Promise<ApiReply<Data> | undefined> {
  const isToldByLogin = watchLogin()
  const outcome = await outcomeOf(request)
  const isLost = isReplyLost(outcome)
  const isOpen = isLost || !isRefused(outcome)
  const hasSaidYes = !(outcome instanceof Error) && !isLost && isYes(outcome)
  // Some refusals are a status alone.
  const mayBeMade = isOutcomeUnknown(outcome) || (isOpen && !outcome.response)
  const found = hasSaidYes || (mayBeMade && (await isMade()))
  if (found) {
    if (done) showToast({ title: done, icon: 'success' })
    return hasSaidYes ? outcome : {}
  }
  if (isToldByLogin(outcome)) return
  if (found === undefined) tell(unknown)
  else tell((isOpen && failed) || readableReason(outcome) || refused)
}
