import { request } from '@/platform/http'
import { isServiceReply } from './outcomes'
import { containsAny, networkText, noReplyKeywords } from './failure-keywords'
import { startLoadingIndicator } from './loading'
import type { ApiError } from './records/reply'

export interface RequestOptions {
  /** Query of a GET, added to the address. */
  params?: Record<string, unknown>
  /** The body of a DELETE request. `post` gets its body as an argument instead. */
  data?: unknown
  headers?: Record<string, string>
  /** In milliseconds. The default is `maxWaitMs`. */
  timeout?: number
  /** If false, a POST does not show the loading indicator. */
  showLoading?: boolean
  /**
   * Returns false if the user has left the page. The price dialog of a paid call then does not open, and nothing is
   * sent. Never called if there is no price to confirm.
   */
  isWanted?: () => boolean
  /** If true, nothing is sent, and the call rejects with a text about an expired login. */
  _abort?: boolean
}

/**
 * The default timeout. It is long because AI may need minutes, and the user is charged even if the app stops waiting.
 */
export const maxWaitMs = 300_000

/** Creates an error with the fields of `ApiError`, so that callers can read it like a reply. */
export const createApiError = (fields: ApiError): ApiError & Error =>
  Object.assign(new Error(fields.message), fields)

async function send(method: string, url: string, data: unknown, options: RequestOptions) {
  const { headers, params, timeout } = options
  if (options._abort) throw createApiError({ message: 'Token已失效，请重新登录' })
  const reply = await request({
    url,
    method,
    headers,
    params,
    data,
    timeout: timeout || maxWaitMs,
  }).catch(throwNoReplyError)
  if (reply.status >= 200 && reply.status < 300) return reply.data
  throw createApiError({
    message: `HTTP ${reply.status}`,
    response: { status: reply.status, data: reply.data },
    isReplyLost: !isServiceReply(reply),
  })
}

function throwNoReplyError(failure: any): never {
  const message = failure?.message || '网络请求失败'
  const isNetworkError = containsAny(message.toLowerCase(), noReplyKeywords)
  throw createApiError({
    message: isNetworkError ? networkText : message,
    code: failure?.code,
    isReplyLost: true,
  })
}

const skipsLoading = (url: string, { showLoading, _abort }: RequestOptions) =>
  showLoading === false || _abort || url.includes('/chat.php')

/**
 * Sends requests as they are: it neither adds the user's login nor asks the user to confirm a price. Resolves with
 * the body of a 2xx reply, and rejects with an `ApiError` otherwise.
 */
export const requestClient = {
  get: (url: string, options: RequestOptions = {}) => send('GET', url, undefined, options),

  async post(url: string, data?: unknown, options: RequestOptions = {}) {
    const stopLoading = skipsLoading(url, options) ? undefined : startLoadingIndicator(url)
    try {
      return await send('POST', url, data, options)
    } finally {
      stopLoading?.()
    }
  },

  delete: (url: string, options: RequestOptions = {}) => send('DELETE', url, options.data, options),
}
