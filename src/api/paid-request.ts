import { request, type HttpReply } from '@/platform/http'
import { serviceReply, isServiceReply } from './outcomes'
import { networkText } from './failure-keywords'
import { loginHeader } from './login-header'
import { API_BASE } from './origin'
import type { StillWanted } from './quote'
import type { ApiReply } from './records/reply'
import { createApiError, longestWait } from './request-client'

/**
 * What costs words and goes past the client, with nothing of it but the login. The service may take minutes, and its
 * price also from whoever has stopped waiting.
 */
export const postPaid = (address: string, data: unknown, timeout = longestWait) =>
  request({ url: `${API_BASE}/${address}`, method: 'POST', headers: loginHeader(), data, timeout })

/**
 * The same for what answers like the calls of `api`: resolves with what the service says, whatever its status, which
 * tells how far that can be believed.
 */
export async function postPaidCall(
  address: string,
  data: unknown,
  isWanted?: StillWanted,
): Promise<ApiReply> {
  isWanted?.markSent?.()
  const reply: HttpReply | null = await postPaid(address, data).catch(() => null)
  const answer = reply && serviceReply(reply)
  if (answer && typeof answer === 'object') {
    const { status } = reply
    // A refusal by the status may have no code of its own.
    return { ...answer, code: answer.code ?? (status < 400 ? undefined : status), response: { status } }
  }
  throw createApiError({
    message: reply ? `HTTP ${reply.status}` : networkText,
    isReplyLost: !reply || !isServiceReply(reply),
    code: reply?.status,
  })
}
