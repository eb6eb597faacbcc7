import { request } from '@/platform/http'
import { isServiceReply } from './outcomes'
import { containsAny, networkText, transportKeywords } from './failure-keywords'
import { holdLoading } from './loading'
import type { ApiError } from './records/reply'

export interface RequestOptions {
  /** Query of a GET, added to the address. */
  params?: Record<string, unknown>
  /** Body of a DELETE. */
  data?: unknown
  headers?: Record<string, string>
  /** Milliseconds. */
  timeout?: number
  /** false keeps the loading indicator of a POST down. */
  showLoading?: boolean
  /** Of a call that has a price: asked before the user is, and again before anything is sent. */
  isWanted?: () => boolean
  /** Fails at once, with nothing sent. */
  _abort?: boolean
}

/** Also for what the service writes or draws, which is paid for whether it is awaited or not. */
export const longestWait = 300_000

/** An error that carries the fields its readers look for. */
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
    timeout: timeout || longestWait,
  }).catch(rejectTransport)
  if (reply.status >= 200 && reply.status < 300) return reply.data
  throw createApiError({
    message: `HTTP ${reply.status}`,
    response: { status: reply.status, data: reply.data },
    isReplyLost: !isServiceReply(reply),
  })
}

function rejectTransport(failure: any): never {
  const message = failure?.message || '网络请求失败'
  const known = containsAny(message.toLowerCase(), transportKeywords)
  throw createApiError({ message: known ? networkText : message, code: failure?.code, isReplyLost: true })
}

const skipsLoading = (url: string, { showLoading, _abort }: RequestOptions) =>
  showLoading === false || _abort || url.includes('/chat.php')

/** Plain requests: a 2xx body, or a failure that says what happened. Knows nothing of logins, prices or pages. */
export const requestClient = {
  get: (url: string, options: RequestOptions = {}) => send('GET', url, undefined, options),

  async post(url: string, data?: unknown, options: RequestOptions = {}) {
    const release = skipsLoading(url, options) ? undefined : holdLoading(url)
    try {
      return await send('POST', url, data, options)
    } finally {
      release?.()
    }
  },

  delete: (url: string, options: RequestOptions = {}) => send('DELETE', url, options.data, options),
}
