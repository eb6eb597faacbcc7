import { loginHeader } from './login-header'
import type { ApiError, ApiReply } from './records/reply'
import { requestClient, type RequestOptions } from './request-client'

type PlainOptions = Pick<RequestOptions, 'headers' | 'timeout'>

/** Returns the title of an error page, or the server error that it contains, to be added to the error message. */
function errorPageDetail({ data }: NonNullable<ApiError['response']>) {
  if (typeof data !== 'string') return ''
  const [serverError = ''] = /fatal error|parse error|warning|uncaught[^<]{0,40}/i.exec(data) ?? []
  const [, title = ''] = /<title>([^<]{0,100})<\/title>/i.exec(data) ?? []
  const detail = (serverError || title).replace(/\s+/g, ' ').trim()
  return detail && `：${detail}`
}

function rejectWithDetail(failure: ApiError): never {
  if (failure.response) failure.message += errorPageDetail(failure.response)
  throw failure
}

/**
 * Sends requests without anything that `serviceClient` adds: no login, no price dialog and no loading indicator. A
 * reply with the status 401 does not open the login page.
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

/**
 * Returns the header that identifies the signed-in user. If nobody is signed in, the result has no `Authorization`
 * field at all, while `loginHeader` returns an empty one.
 */
export function bearerAuthHeader(): Record<string, string> {
  const { Authorization } = loginHeader()
  return Authorization ? { Authorization } : {}
}
