import { loginHeader } from './login-header'
import type { ApiError, ApiReply } from './records/reply'
import { requestClient, type RequestOptions } from './request-client'

type PlainOptions = Pick<RequestOptions, 'headers' | 'timeout'>

/** What a broken server has put in place of a reply, in a few words. */
function detailIn({ data }: NonNullable<ApiError['response']>) {
  if (typeof data !== 'string') return ''
  const [found = ''] = /fatal error|parse error|warning|uncaught[^<]{0,40}/i.exec(data) ?? []
  const [, title = ''] = /<title>([^<]{0,100})<\/title>/i.exec(data) ?? []
  const detail = (found || title).replace(/\s+/g, ' ').trim()
  return detail && `：${detail}`
}

function rejectWithDetail(failure: ApiError): never {
  if (failure.response) failure.message += detailIn(failure.response)
  throw failure
}

/**
 * One request and its reply, without anything that `api` does around it: no login, price or loading indicator, and no
 * login page after a 401.
 */
export const plainHttp = {
  get: <T = any>(
    url: string,
    { params, headers, timeout }: PlainOptions & Pick<RequestOptions, 'params'> = {},
  ): Promise<ApiReply<T>> => requestClient.get(url, { params, headers, timeout }).catch(rejectWithDetail),

  post: <T = any>(
    url: string,
    body: unknown = {},
    { headers, timeout }: PlainOptions = {},
  ): Promise<ApiReply<T>> =>
    requestClient
      .post(url, body, {
        headers: { 'Content-Type': 'application/json', ...headers },
        timeout,
        showLoading: false,
      })
      .catch(rejectWithDetail),
}

/** Nothing when nobody is signed in. */
export function bearerAuthHeader(): Record<string, string> {
  const { Authorization } = loginHeader()
  return Authorization ? { Authorization } : {}
}
