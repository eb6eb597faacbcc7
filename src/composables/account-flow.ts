import { readAndClearExpiredUserId } from '@/api/expired-login'
import { requestNetworkKeywords, containsAny, GENERATION_INTERRUPT_TEXT } from '@/api/failure-keywords'
import type { User } from '@/api/records/user'
import type { ApiReply } from '@/api/records/reply'
import { isHttpStatusText } from '@/api/replies'
import { navigateBack, pageStack, reLaunch, redirectTo, switchTab, topPage } from '@/platform/pages'
import { forgetSearches } from '@/shell/search-history'
import { clearAccountCaches } from '@/shell/session'

export const isMobileNumber = (text: string) => /^1[3-9]\d{9}$/.test(text)

export const refusalTextIn = (reply: ApiReply | undefined, fallback: string): string =>
  [reply?.msg, reply?.data?.msg, reply?.message, reply?.data?.message].find(Boolean) ?? fallback

/** The text to show for a failed call: the service's reason if there is one, `offlineText` for a network error. */
export function failureText(error: any, fallback: string, offlineText = GENERATION_INTERRUPT_TEXT) {
  const { msg, message } = error?.response?.data ?? {}
  const text = String(error?.msg || msg || message || error?.message || '')
  if (!text || isHttpStatusText(text)) return fallback
  return containsAny(text.toLowerCase(), requestNetworkKeywords) ? offlineText : text
}

/**
 * Goes back to the login page. Call this on a page that was opened from there, such as the registration. If the app
 * was started on the current page, there is no page to go back to, so the login page is opened.
 */
export const backToLogin = () => (pageStack.length > 1 ? navigateBack() : redirectTo('/pages/login/login'))

/** The index of the page that the user came from, if the login page was opened with `returns`. Otherwise negative. */
const findReturnIndex = () => pageStack.findIndex(({ query }) => query.returns) - 1
export const hasPageToReturnTo = () => findReturnIndex() >= 0

/**
 * Returns a function that leaves the login page after a login.
 *
 * Usually it closes all pages and opens `tab`, since the open pages may show data of another user. In two cases it
 * goes back to the page that the user came from:
 * - The login had expired, and the same user has signed in again.
 * - The login page was opened with `returns`, for example by a guest who wanted to comment.
 */
export function prepareNavigationAfterLogin(
  user: Partial<User> | undefined,
  tab: string,
): () => Promise<void> {
  const expiredUserId = readAndClearExpiredUserId()
  const loginPage = topPage()
  const returnIndex = findReturnIndex()
  if (!expiredUserId && returnIndex >= 0)
    return async () => {
      if (topPage() === loginPage) await navigateBack(pageStack.length - 1 - returnIndex)
    }
  if (!expiredUserId || expiredUserId !== String(user?.id ?? user?.user_id)) {
    clearAccountCaches()
    if (expiredUserId) forgetSearches()
    return () => reLaunch(tab)
  }
  if (pageStack.length < 2) return () => switchTab(tab)
  return async () => {
    if (topPage() === loginPage) await navigateBack()
  }
}
