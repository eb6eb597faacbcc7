import { isReplyLost } from '@/api/outcomes'
import { cancelledText } from '@/api/failure-keywords'
import type { StillWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { showConfirm } from '@/shell/dialogs'
import { trackLoginExpiry } from '@/shell/login-gates'

const question = '上次可能已经提交，再次提交可能重复。仍要继续吗？'

/**
 * Call this before a request whose reply was lost is sent again. Resolves with the result of the lost request, or
 * with undefined if the request can be sent again.
 *
 * `existingIds` are the ids of the results that existed before the lost request. Without them an old result could be
 * taken for the new one. If they are missing, or if the service refuses to show its results, the user is asked
 * whether to send the request again. Rejects if the user declines, or if the service cannot be reached.
 */
export async function findOrConfirmRetry<Found>(
  existingIds: unknown,
  findResult: () => Promise<Found>,
  isWanted?: StillWanted,
): Promise<Found | undefined> {
  const isLoginExpired = trackLoginExpiry()
  try {
    if (existingIds) return await findResult()
  } catch (reason) {
    const failure = reason as ApiReply
    if (isReplyLost(failure) || isLoginExpired(failure)) throw reason
  }
  if (await showConfirm(question, { confirmText: '继续提交', isWanted })) return undefined
  throw new Error(cancelledText)
}
