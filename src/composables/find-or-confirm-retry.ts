import { isReplyLost } from '@/api/outcomes'
import { cancelledText, networkText } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { createApiError } from '@/api/request-client'
import { showConfirm } from '@/shell/dialogs'
import { trackLoginExpiry } from '@/shell/login-gates'

const question = '上次可能已经提交，再次提交可能重复。仍要继续吗？'

/**
 * Call this before you send a request again because its reply was lost. Looks for the result of the lost request, and
 * resolves with it. Resolves with undefined if the request can be sent again.
 *
 * `existingIds` are the ids of the results that existed before the lost request. If they are missing, or if the
 * service refuses to list the results, the app cannot tell whether there is a new one. It then asks the user whether
 * to send the request again.
 *
 * Rejects if the user declines, or if the service cannot be reached. Offline, the user is not asked.
 */
export async function findOrConfirmRetry<Found>(
  existingIds: unknown,
  findResult: () => Promise<Found>,
  isWanted?: IsWanted,
): Promise<Found | undefined> {
  const isLoginExpired = trackLoginExpiry()
  try {
    if (existingIds) return await findResult()
    if (!navigator.onLine) throw createApiError({ message: networkText, isReplyLost: true })
  } catch (reason) {
    const failure = reason as ApiReply
    if (!navigator.onLine || isReplyLost(failure) || isLoginExpired(failure)) throw reason
  }
  if (await showConfirm(question, { confirmText: '继续提交', isWanted })) return undefined
  throw new Error(cancelledText)
}
