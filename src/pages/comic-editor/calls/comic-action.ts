import { API_BASE } from '@/api/origin'
import { bearerAuthHeader, plainHttp } from '@/api/plain-http'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { hasSuccessCode, readableReason } from '@/api/replies'
import { createApiError } from '@/api/request-client'
import { ensureLogin } from '@/shell/ensure-login'
import { hasLoginToken } from '@/shell/login-gates'

/**
 * The error of a failed action. `message` can be shown to the user; `data` holds the details that the service has
 * sent.
 */
export type ComicFailure = ApiError & { code: number; data: any }

/** Whether the page, shot or scene that the request was about no longer exists. */
export const isGone = ({ code }: ComicFailure) => Number(code) === 404

export const defaultFailureText = '请求失败'

const isEnvelope = (value: any): value is ApiReply => /^-?\d+$/.test(value?.code)

function rethrowReadable(failure: ApiError): never {
  const { response, isReplyLost } = failure
  const reply = response?.data
  const message = readableReason(reply) || failure.message
  const data = reply?.data ?? reply ?? null
  throw createApiError({ message, isReplyLost, response, code: response?.status ?? -1, data })
}

function readReply(reply: any) {
  if (typeof reply !== 'object' || reply === null)
    throw createApiError({ message: defaultFailureText, isReplyLost: true, code: -1, data: reply })
  // Some replies wrap their `code` and `data` a second time.
  const envelope = isEnvelope(reply.data) ? reply.data : reply
  if (!isEnvelope(envelope)) return 'data' in envelope ? envelope.data : envelope
  if (hasSuccessCode(envelope)) return envelope.data
  const { code, data = null } = envelope
  throw createApiError({ message: readableReason(envelope) || defaultFailureText, code: Number(code), data })
}

interface CallOptions {
  timeout?: number
  /**
   * For requests that are sent automatically. While the user is signed out they fail at once, since each of them
   * would open the login page again.
   */
  polled?: boolean
}

/**
 * Sends an action to the service of the comic editor. Resolves with the `data` of the reply, and rejects with a
 * `ComicFailure` if the service refuses.
 */
export async function callComicAction<Data = any>(
  action: string,
  body: object = {},
  { timeout, polled = false }: CallOptions = {},
): Promise<Data> {
  if (polled && !hasLoginToken()) throw createApiError({ message: '请先登录', code: 401, data: null })
  const wasOnline = navigator.onLine
  try {
    return await plainHttp
      .post(`${API_BASE}/comic_editor.php?action=${action}`, body, {
        headers: bearerAuthHeader(),
        timeout,
      })
      .then(readReply, rethrowReadable)
  } catch (reason) {
    const failure = reason as ComicFailure
    if (failure.code === 401) await ensureLogin()
    // Offline, the request never left the phone, so there is no result to look for.
    throw Object.assign(failure, { isReplyLost: wasOnline && failure.isReplyLost })
  }
}
