import { API_BASE } from '@/api/origin'
import { bearerAuthHeader, plainHttp } from '@/api/plain-http'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { hasSuccessCode, readableReason } from '@/api/replies'
import { createApiError } from '@/api/request-client'
import { checkLogin } from '@/shell/check-login'
import { hasLoginToken } from '@/shell/login-gates'

/** What a failed action rejects with: a text for the user, and what the service has told beside it. */
export type ComicFailure = ApiError & { code: number; data: any }

/** What it was about exists no more. */
export const isGone = ({ code }: ComicFailure) => Number(code) === 404

/** Of a failure that says no more. */
export const defaultFailureText = '请求失败'

const isEnvelope = (value: any): value is ApiReply => /^-?\d+$/.test(value?.code)

function rejectRequest(failure: ApiError): never {
  const { response, isReplyLost } = failure
  const reply = response?.data
  const message = readableReason(reply) || failure.message
  const data = reply?.data ?? reply ?? null
  throw createApiError({ message, isReplyLost, response, code: response?.status ?? -1, data })
}

function read(reply: any) {
  if (typeof reply !== 'object' || reply === null)
    throw createApiError({ message: defaultFailureText, isReplyLost: true, code: -1, data: reply })
  const envelope = isEnvelope(reply.data) ? reply.data : reply
  if (!isEnvelope(envelope)) return 'data' in envelope ? envelope.data : envelope
  if (hasSuccessCode(envelope)) return envelope.data
  const { code, data = null } = envelope
  throw createApiError({ message: readableReason(envelope) || defaultFailureText, code: Number(code), data })
}

interface CallOptions {
  timeout?: number
  /** Not for a tap, but again and again: whoever has left the login page is not sent there each time. */
  polled?: boolean
}

/** Everything that the editor asks the service. Resolves with the data of its answer; a no is a `ComicFailure`. */
export async function callComicAction<Data = any>(
  action: string,
  body: object = {},
  { timeout, polled = false }: CallOptions = {},
): Promise<Data> {
  if (polled && !hasLoginToken()) throw createApiError({ message: '请先登录', code: 401, data: null })
  const isConnected = navigator.onLine
  try {
    return await plainHttp
      .post(`${API_BASE}/comic_editor.php?action=${action}`, body, { headers: bearerAuthHeader(), timeout })
      .then(read, rejectRequest)
  } catch (reason) {
    const failure = reason as ComicFailure
    if (failure.code === 401) await checkLogin()
    // What has never left is not looked for.
    throw Object.assign(failure, { isReplyLost: isConnected && failure.isReplyLost })
  }
}
