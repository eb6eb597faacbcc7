import { request, type HttpReply } from '@/platform/http'
import { serviceReply, isServiceReply } from './outcomes'
import { networkText } from './failure-keywords'
import { loginHeader } from './login-header'
import { API_BASE } from './origin'
import type { IsWanted } from './quote'
import type { ApiReply } from './records/reply'
import { createApiError, maxWaitMs } from './request-client'

/**
 * Sends a request that costs credits. It does not use `serviceClient`, so there is no price dialog and no loading
 * indicator; only the login is added. The timeout is long because AI may need minutes, and the user is charged even
 * if the app stops waiting.
 */
export const postPaid = (address: string, data: unknown, timeout = maxWaitMs) =>
  request({ url: `${API_BASE}/${address}`, method: 'POST', headers: loginHeader(), data, timeout })

/**
 * Sends a request like `postPaid`, but resolves with the body of the reply, even after a refusal or a server error.
 * Rejects if the body is not a JSON record. The HTTP status is added, because `mayBeCharged` needs it to tell whether
 * the user may have been charged.
 */
export async function postPaidCall(address: string, data: unknown, isWanted?: IsWanted): Promise<ApiReply> {
  isWanted?.markSent?.()
  const reply: HttpReply | null = await postPaid(address, data).catch(() => null)
  const body = reply && serviceReply(reply)
  if (body && typeof body === 'object') {
    const { status } = reply
    // If the body of a refusal has no `code`, the HTTP status is used instead.
    return { ...body, code: body.code ?? (status < 400 ? undefined : status), response: { status } }
  }
  throw createApiError({
    message: reply ? `HTTP ${reply.status}` : networkText,
    isReplyLost: !reply || !isServiceReply(reply),
    code: reply?.status,
  })
}
