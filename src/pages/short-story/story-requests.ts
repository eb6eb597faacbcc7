import { API_BASE } from '@/api'
import { isServiceReply, serviceReply, refusalReason } from '@/api/outcomes'
import {
  containsAny,
  GENERATION_INTERRUPT_TEXT,
  shortStoryPurchaseKeywords,
  shortStoryNetworkKeywords,
} from '@/api/failure-keywords'
import { loginHeader } from '@/api/login-header'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, replyText } from '@/api/replies'
import { createApiError } from '@/api/request-client'
import { request, type HttpRequest } from '@/platform/http'
import { ensureLogin } from '@/shell/ensure-login'

/**
 * Sends a request about a short story, such as `novel.php?action=detail`. These requests are not part of `api`, but
 * need the same login. Rejects with a message for the user, which is `refusalText` if the service gives no reason.
 * `isOutcomeUnknown` tells from the error whether the service may have carried out the request all the same.
 */
export async function sendStoryRequest<T = any>(
  address: string,
  payload: Pick<HttpRequest, 'params' | 'data'>,
  refusalText: string,
): Promise<ApiReply<T>> {
  const url = `${API_BASE}/${address}`
  const reply = await request({ url, headers: loginHeader(), ...payload }).catch(() => {
    throw createApiError({ message: '网络错误', isReplyLost: true })
  })
  if (reply.status === 401) await ensureLogin()
  if (reply.status !== 200 || !reply.data)
    throw createApiError({
      message: refusalReason(serviceReply(reply), '请求失败'),
      response: reply,
      isReplyLost: !isServiceReply(reply),
    })
  if (!isSuccess(reply.data)) throw new Error(replyText(reply.data, refusalText))
  return reply.data
}

/**
 * Replaces technical network errors with a message that users understand. Messages about missing credits or a
 * membership are kept.
 */
export function friendlyShortStoryError<T>(message: T): T | string {
  if (typeof message !== 'string') return message
  const text = message.toLowerCase()
  const isTechnical =
    !containsAny(text, shortStoryPurchaseKeywords) && containsAny(text, shortStoryNetworkKeywords)
  return isTechnical ? GENERATION_INTERRUPT_TEXT : message
}
