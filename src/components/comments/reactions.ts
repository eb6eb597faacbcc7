import { isReplyLost, refusalReason } from '@/api/outcomes'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { isRefused, readableReason, recordOrEmpty } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'

/**
 * What the service says to a request. Undefined when it has refused or could not be reached: the user has then read why.
 * Such replies may come without any verdict, and with their fields in `data` or beside it.
 */
export async function replyOrAlert(
  request: Promise<ApiReply>,
  whenFailed: string,
  whenRefused = whenFailed,
  agrees = (reply: ApiReply) => !isRefused(reply),
): Promise<Record<string, any> | undefined> {
  try {
    const reply = await request
    const said = { ...reply, ...recordOrEmpty(reply?.data) }
    const isReply = !isReplyLost(reply)
    if (isReply && agrees({ ...said, ...reply })) return said
    void showAlert((isReply && readableReason(said)) || whenRefused)
  } catch (failure) {
    // The login page, which opens then, says why.
    if ((failure as ApiError).response?.status !== 401)
      void showAlert(refusalReason(failure as ApiError, whenFailed))
  }
}

interface Likable {
  is_liked?: boolean | number
  like_count?: number
}

/** Takes over what a like has changed; what the reply leaves out can be told without it. */
export function applyLike(item: Likable, { is_liked, like_count }: Likable) {
  item.is_liked = is_liked ?? !item.is_liked
  item.like_count = like_count ?? Math.max(0, Number(item.like_count ?? 0) + (item.is_liked ? 1 : -1))
}
