import { isOutcomeUnknown } from '@/api/outcomes'
import { API_BASE } from '@/api/origin'
import { bearerAuthHeader, plainHttp } from '@/api/plain-http'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { parseList } from '@/api/replies'
import { toApiError } from '@/api/service-client'
import { ensureLogin } from './ensure-login'

const isAccepted = ({ code, success }: ApiReply) =>
  success !== false && [0, 200].includes(Number(code ?? 200))
const isLoginMissing = (code: unknown) => Number(code) === 401

/**
 * Converts a reply to the usual form `{ code: 200, data }`. The endpoints that `plainEndpoint` calls report a success
 * with the code 0, with 200 or without a code, and some send their data without the field `data`.
 */
function normalizeReply(reply: ApiReply): ApiReply {
  if (typeof reply !== 'object' || reply === null) return reply
  if (Array.isArray(reply)) return { code: 200, data: reply }
  return isAccepted(reply) ? { ...reply, code: 200, data: reply.data ?? reply } : reply
}

async function withLoginCheck(request: Promise<ApiReply>): Promise<ApiReply> {
  try {
    const reply = normalizeReply(await request)
    if (isLoginMissing(reply?.code)) await ensureLogin()
    return reply
  } catch (reason) {
    const failure = reason as ApiError
    if (isLoginMissing(failure.response?.status)) await ensureLogin()
    // If the service refuses with an HTTP status such as 400, the reason is in the body of the reply. `toApiError`
    // returns an error that contains this reason.
    throw failure.response?.data && !isOutcomeUnknown(failure) ? toApiError(failure) : failure
  }
}

/**
 * Returns `get` and `post` for the actions of one file of the service, such as `comic.php`. Unlike `api`, they only
 * add the login to a request: they do not ask the user to confirm a price, and show no loading indicator.
 */
export function plainEndpoint(file: string) {
  const urlOf = (action: string) => `${API_BASE}/${file}?action=${action}`
  return {
    get: (action: string, params: Record<string, unknown> = {}) =>
      withLoginCheck(plainHttp.get(urlOf(action), { params, headers: bearerAuthHeader() })),
    post: (action: string, body: object = {}) =>
      withLoginCheck(plainHttp.post(urlOf(action), body, { headers: bearerAuthHeader() })),
  }
}

/**
 * Returns a function that finds the list in a reply, even in nested fields such as `data.list`. `name` is another
 * field that may contain the list, for example `orders`.
 */
export const listFinder = (name: string) =>
  function unwrapList<T = any>(value: any): T[] {
    const inner = value?.list ?? value?.[name] ?? value?.data
    return parseList<T>(value) ?? (inner ? unwrapList<T>(inner) : [])
  }
