import { request, type HttpReply } from '@/platform/http'
import { serviceReply, isServiceReply } from './outcomes'
import { networkText } from './failure-keywords'
import { loginHeader } from './login-header'
import { API_BASE } from './origin'
import type { StillWanted } from './quote'
import type { ApiReply } from './records/reply'
import { createApiError, maxWaitMs } from './request-client'

/**
 * Sends a request that costs credits without `serviceClient`: there is no price dialog and no loading indicator, only
 * the login is added. The timeout is long because AI may need minutes, and the user is charged even if the app stops
 * waiting.
 */
export const postPaid = (address: string, data: unknown, timeout = maxWaitMs) =>
  request({ url: `${API_BASE}/${address}`, method: 'POST', headers: loginHeader(), data, timeout })

/**
 * Like `postPaid`, but resolves with the reply of the service like the calls of `api`, even if it is a refusal or a
 * server error. The HTTP status is added, from which `mayBeCharged` tells whether the user may have been charged.
 */
export async function postPaidCall(
  address: string,
  data: unknown,
  isWanted?: StillWanted,
): Promise<ApiReply> {
  isWanted?.markSent?.()
  const reply: HttpReply | null = await postPaid(address, data).catch(() => null)
  const body = reply && serviceReply(reply)
  if (body && typeof body === 'object') {
    const { status } = reply
    // A refusal may have an HTTP status, but no `code` in its body.
    return { ...body, code: body.code ?? (status < 400 ? undefined : status), response: { status } }
  }
  throw createApiError({
    message: reply ? `HTTP ${reply.status}` : networkText,
    isReplyLost: !reply || !isServiceReply(reply),
    code: reply?.status,
  })
}
