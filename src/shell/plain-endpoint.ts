import { isOutcomeUnknown } from '@/api/outcomes'
import { API_BASE } from '@/api/origin'
import { bearerAuthHeader, plainHttp } from '@/api/plain-http'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { parseList } from '@/api/replies'
import { toApiError } from '@/api/service-client'
import { checkLogin } from './check-login'

const isYes = ({ code, success }: ApiReply) => success !== false && [0, 200].includes(Number(code ?? 200))
const isLoginMissing = (code: unknown) => Number(code) === 401

/** The form in which all other calls answer. These say yes in three ways, and their data may stand by itself. */
function asUsual(reply: ApiReply): ApiReply {
  if (typeof reply !== 'object' || reply === null) return reply
  if (Array.isArray(reply)) return { code: 200, data: reply }
  return isYes(reply) ? { ...reply, code: 200, data: reply.data ?? reply } : reply
}

async function settled(request: Promise<ApiReply>): Promise<ApiReply> {
  try {
    const reply = asUsual(await request)
    if (isLoginMissing(reply?.code)) await checkLogin()
    return reply
  } catch (reason) {
    const failure = reason as ApiError
    if (isLoginMissing(failure.response?.status)) await checkLogin()
    // A refusal by its status says why, like one in a reply.
    throw failure.response?.data && !isOutcomeUnknown(failure) ? toApiError(failure) : failure
  }
}

/** What a file of the service answers that is asked past its client, with the login and nothing else. */
export function plainEndpoint(file: string) {
  const address = (action: string) => `${API_BASE}/${file}?action=${action}`
  return {
    get: (action: string, params: Record<string, unknown> = {}) =>
      settled(plainHttp.get(address(action), { params, headers: bearerAuthHeader() })),
    post: (action: string, body: object = {}) =>
      settled(plainHttp.post(address(action), body, { headers: bearerAuthHeader() })),
  }
}

/** Reads lists that come as they are, as `list`, or under a name of their own; any of them may lie in `data`. */
export const rowReader = (name: string) =>
  function find<T = any>(value: any): T[] {
    const inner = value?.list ?? value?.[name] ?? value?.data
    return parseList<T>(value) ?? (inner ? find<T>(inner) : [])
  }
