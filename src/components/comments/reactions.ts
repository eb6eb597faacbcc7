import { cancelledText } from '@/api/failure-keywords'
import { isReplyLost, refusalReason } from '@/api/outcomes'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { isRefused, readableReason, recordOrEmpty } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'

/**
 * Waits for the reply to a request, such as a like or a comment, and returns its fields, including those inside
 * `data`. If the request fails or is refused, shows an alert and returns undefined. A reply without a code is not a
 * refusal.
 */
export async function serviceReplyOrAlert(
  request: Promise<ApiReply>,
  failedText: string,
  refusedText = failedText,
  isAccepted = (reply: ApiReply) => !isRefused(reply),
): Promise<Record<string, any> | undefined> {
  try {
    const reply = await request
    const fields = { ...reply, ...recordOrEmpty(reply?.data) }
    const hasReply = !isReplyLost(reply)
    if (hasReply && isAccepted({ ...fields, ...reply })) return fields
    void showAlert((hasReply && readableReason(fields)) || refusedText)
  } catch (failure) {
    const { message, response } = failure as ApiError
    // The user needs no message after declining to send the request. If the login has expired, the login page has
    // opened and says so.
    if (message !== cancelledText && response?.status !== 401)
      void showAlert(refusalReason(failure as ApiError, failedText))
  }
}

interface Likable {
  is_liked?: boolean | number
  like_count?: number
}

/** Updates an item after its like was switched on or off. Values that the reply does not contain are calculated. */
export function applyLike(item: Likable, { is_liked, like_count }: Likable) {
  item.is_liked = is_liked ?? !item.is_liked
  item.like_count = like_count ?? Math.max(0, Number(item.like_count ?? 0) + (item.is_liked ? 1 : -1))
}
