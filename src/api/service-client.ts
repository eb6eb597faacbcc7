import { emitAppEvent } from '@/platform/events'
import { navigateTo, pageStack } from '@/platform/pages'
import { getStorage, removeStorage } from '@/platform/storage'
import { isGateway } from './outcomes'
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

/** The login goes only to the service itself, and there only to what knows users. */
const needsToken = (url: string) =>
  url.startsWith(`${API_BASE}/`) && containsAny(url.toLowerCase(), TOKEN_URL_FRAGMENTS)

const unescapeToken = (token: string) =>
  token
    .replaceAll('&quot;', '"')
    .replaceAll('&amp;', '&')
    .replaceAll('&lt;', '<')
    .replaceAll('&gt;', '>')
    .replaceAll('&#39;', "'")

/** Adds the app's identity and, where it counts, the login. */
function identify(url: string, options: RequestOptions) {
  const token: string = getStorage('token')
  const headers: Record<string, string> = { ...options.headers, 'User-Agent': DESKTOP_USER_AGENT }
  if (token && needsToken(url)) {
    const plain = unescapeToken(token)
    headers.Authorization = `Bearer ${plain}`
    if (/creator\.php|index\.php/.test(url)) headers['X-Auth-Token'] = plain
    url += `${url.includes('?') ? '&' : '?'}token=${encodeURIComponent(plain)}`
  }
  return { url, options: { ...options, headers }, carried: headers.Authorization ? token : '' }
}

/** Only for the login that the refused request carried: a late answer must not end a newer one. */
function endLogin(carried: string) {
  if (getStorage('token') !== carried) return
  const user = getStorage('user')
  removeStorage('token')
  removeStorage('user')
  if (carried) emitAppEvent('loginEnded')
  // Also beneath: somebody who registers meanwhile is not called back by a page that still asks for news.
  if (pageStack.some(({ entry }) => entry.path === 'pages/login/login')) return
  if (carried) storeExpiredUserId(user)
  navigateTo('/pages/login/login', { expired: carried ? 1 : null }).catch(console.error)
}

const isMarkup = (body: unknown) => typeof body === 'string' && /^\s*</.test(body)

/** What the service says; an error page or a gateway says nothing that users could read: pages have texts of their own. */
function fieldsOf(body: any, status: number) {
  if (isGateway(status) || isMarkup(body)) return {}
  return typeof body === 'object' && !Array.isArray(body) ? body : { msg: String(body) }
}

/** The body's own fields, with its code and its text in the places where every reader looks. */
export function toApiError({ response, isReplyLost }: ApiError) {
  const { status, data: body } = response!
  const fields = fieldsOf(body, status)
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

const rejectFor = (carried: string) => (failure: ApiError) => {
  const { response, message } = failure
  if (response?.status === 401) endLogin(carried)
  if (response?.data) throw toApiError(failure)
  if (containsAny(message.toLowerCase(), networkCauseKeywords))
    throw createApiError({ ...failure, message: networkText, isNetworkError: true })
  throw failure
}

/** Calls with an address under `API_BASE`: any 2xx body resolves, also one whose `code` says no. */
export const serviceClient = {
  get<T>(url: string, options: RequestOptions = {}): Promise<ApiReply<T>> {
    const sent = identify(url, options)
    return requestClient.get(sent.url, sent.options).catch(rejectFor(sent.carried))
  },

  /** Asks for the price first where there is one. */
  async post<T>(url: string, data?: unknown, options: RequestOptions = {}): Promise<ApiReply<T>> {
    const sent = identify(url, options)
    const quoted = await confirmGenerationQuote(sent.url, data, options.isWanted)
    return requestClient.post(quoted.url, quoted.data, sent.options).catch(rejectFor(sent.carried))
  },

  delete<T>(url: string, options: RequestOptions = {}): Promise<ApiReply<T>> {
    const sent = identify(url, options)
    return requestClient.delete(sent.url, sent.options).catch(rejectFor(sent.carried))
  },
}
