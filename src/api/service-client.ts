import { emitAppEvent } from '@/platform/events'
import { navigateTo, pageStack } from '@/platform/pages'
import { getStorage, removeStorage } from '@/platform/storage'
import { isGatewayError } from './outcomes'
import { storeExpiredUserId } from './expired-login'
import { containsAny, networkText, networkCauseKeywords } from './failure-keywords'
import { API_BASE } from './origin'
import { confirmGenerationQuote } from './quote'
import type { ApiError, ApiReply } from './records/reply'
import { createApiError, requestClient, type RequestOptions } from './request-client'

const DESKTOP_USER_AGENT =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0 Safari/537.36'

const TOKEN_URL_FRAGMENTS = (
  'send_sms_code send_email_code login register get_user_info change_password bind_phone novel chapter article ' +
  'user wallet vip payment timeline get_notifications get_unread_count mark_notification_read ' +
  'mark_all_notifications_read long_poll book_analysis book_analysis_v3 private_library template creator ' +
  'discover public_library foreshadow ai_extract volumes character event plot_lines chapter_character ' +
  'generate_cover team withdraw buy_vip buy_words buy_combined redeem_cdk create_payment query_order home ' +
  'refresh_inspiration sign_in daily_tasks task_reward announcements get_system_stats get_user_stats chat.php ' +
  'creation_center.php coupon.php member_banners.php moments.php worldview.php gugu_play.php sign_center.php ' +
  'realname_verify.php co_create_agreement.php image_task.php banners.php recommendation.php search.php ' +
  'transaction.php index.php character_creator.php'
).split(' ')

/** Whether to send the login with a request. Only the service itself gets it, and only endpoints that use it. */
const needsToken = (url: string) =>
  url.startsWith(`${API_BASE}/`) && containsAny(url.toLowerCase(), TOKEN_URL_FRAGMENTS)

const unescapeToken = (token: string) =>
  token
    .replaceAll('&quot;', '"')
    .replaceAll('&amp;', '&')
    .replaceAll('&lt;', '<')
    .replaceAll('&gt;', '>')
    .replaceAll('&#39;', "'")

let opensLoginPage = true
/**
 * Calls `send`, which sends requests that the user has not asked for, such as loading data again when they return to a
 * page. If the login has expired, the login page does not open then, because the user may be typing. It opens when they
 * save. Only the requests that `send` makes before its first `await` are affected.
 */
export function withoutLoginPage<Result>(send: () => Result): Result {
  opensLoginPage = false
  try {
    return send()
  } finally {
    opensLoginPage = true
  }
}

/** Adds the `User-Agent` header and, for endpoints that use it, the login. */
function addLogin(url: string, options: RequestOptions) {
  const token: string = getStorage('token')
  const headers: Record<string, string> = { ...options.headers, 'User-Agent': DESKTOP_USER_AGENT }
  if (token && needsToken(url)) {
    const plainToken = unescapeToken(token)
    headers.Authorization = `Bearer ${plainToken}`
    if (/creator\.php|index\.php/.test(url)) headers['X-Auth-Token'] = plainToken
    url += `${url.includes('?') ? '&' : '?'}token=${encodeURIComponent(plainToken)}`
  }
  const handleError = handleResponseError(headers.Authorization ? token : '', opensLoginPage)
  return { url, options: { ...options, headers }, handleError }
}

/**
 * Signs the user out and opens the login page. If the user has signed in again since the request was sent, the new
 * login is still valid and nothing happens.
 */
function handleExpiredLogin(sentToken: string) {
  if (getStorage('token') !== sentToken) return
  const user = getStorage('user')
  removeStorage('token')
  removeStorage('user')
  if (sentToken) emitAppEvent('loginExpired')
  // The login page may be open below another page, such as the registration. A background request must not take the
  // user away from there.
  if (pageStack.some(({ entry }) => entry.path === 'pages/login/login')) return
  if (sentToken) storeExpiredUserId(user)
  navigateTo('/pages/login/login', { expired: sentToken ? 1 : null }).catch(console.error)
}

const isMarkup = (body: unknown) => typeof body === 'string' && /^\s*</.test(body)

/**
 * Returns the fields of an error reply. Error pages and gateway errors contain nothing for users, so their fields are
 * left out and pages show their own texts.
 */
function readableFieldsOf(body: any, status: number) {
  if (isGatewayError(status) || isMarkup(body)) return {}
  return typeof body === 'object' && !Array.isArray(body) ? body : { msg: String(body) }
}

/**
 * Turns an error reply into an error with the fields of its body. `code` and `msg` are always set, both on the error
 * and in `response.data`: some callers read them in one place, some in the other.
 */
export function toApiError({ response, isReplyLost }: ApiError) {
  const { status, data: body } = response!
  const fields = readableFieldsOf(body, status)
  const code = fields.code ?? status
  const msg = fields.msg || fields.message || ''
  return createApiError({
    ...fields,
    code,
    msg,
    message: fields.message || msg,
    response: { status, data: { ...fields, msg, code } },
    isReplyLost,
  })
}

const handleResponseError = (sentToken: string, mayOpenLogin: boolean) => (failure: ApiError) => {
  const { response, message } = failure
  if (response?.status === 401 && mayOpenLogin) handleExpiredLogin(sentToken)
  if (response?.data) throw toApiError(failure)
  if (containsAny(message.toLowerCase(), networkCauseKeywords))
    throw createApiError({ ...failure, message: networkText, isNetworkError: true })
  throw failure
}

/**
 * Sends requests to URLs that begin with `API_BASE`, with the user's login if the endpoint uses it. Resolves with the
 * body of every 2xx reply, even if its `code` says that the service refuses.
 */
export const serviceClient = {
  get<T>(url: string, options: RequestOptions = {}): Promise<ApiReply<T>> {
    const request = addLogin(url, options)
    return requestClient.get(request.url, request.options).catch(request.handleError)
  },

  /** If the service quotes a price for the request, the user has to confirm it first. */
  async post<T>(url: string, data?: unknown, options: RequestOptions = {}): Promise<ApiReply<T>> {
    const request = addLogin(url, options)
    const confirmed = await confirmGenerationQuote(request.url, data, options.isWanted)
    return requestClient.post(confirmed.url, confirmed.data, request.options).catch(request.handleError)
  },

  delete<T>(url: string, options: RequestOptions = {}): Promise<ApiReply<T>> {
    const request = addLogin(url, options)
    return requestClient.delete(request.url, request.options).catch(request.handleError)
  },
}
