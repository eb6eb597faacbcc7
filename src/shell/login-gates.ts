import { nextTick } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import { showToast } from '@/platform/dialogs'
import { goBackOrHome, navigateTo, redirectTo, topPage } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { showConfirm } from './dialogs'

export const hasLoginToken = () => Boolean(getStorage('token'))

/**
 * Returns a function that tells whether a failed request has opened the login page, so that no other message is
 * needed. Call `trackLoginExpiry` before the request is sent. The login page opens if the login has expired, or if
 * the service has rejected a guest.
 */
export function trackLoginExpiry() {
  const wasSignedIn = hasLoginToken()
  return (outcome?: ApiReply) => (wasSignedIn && !hasLoginToken()) || outcome?.response?.status === 401
}

let hasJustLeftLogin = false
/**
 * Call this when the user leaves the login page. Otherwise the page below, if it needs a login, would open the login
 * page again at once.
 */
export function skipNextLoginRedirect() {
  hasJustLeftLogin = true
  void nextTick(() => (hasJustLeftLogin = false))
}

/**
 * For pages that need a login. Replaces the page with the login page if nobody is signed in, or goes back if the user
 * has just left the login page. Returns false if the user is signed in.
 */
export function redirectGuestToLogin(): boolean {
  if (hasLoginToken()) return false
  if (hasJustLeftLogin) {
    void goBackOrHome()
    return true
  }
  showToast('请先登录')
  void redirectTo('/pages/login/login')
  return true
}

/**
 * Asks guests whether they want to log in before they do something, such as 收藏. Returns true if the user is signed in
 * or has opened the login page.
 *
 * With `returnsToPage`, the login leads back to the current page, for example to a comment that the guest was writing.
 */
export async function confirmLogin(
  action = '',
  { returnsToPage = false }: { returnsToPage?: boolean } = {},
): Promise<boolean> {
  if (hasLoginToken()) return true
  const wantsLogin = await showConfirm(`请先登录后再${action || '进行此操作'}，是否去登录？`)
  if (wantsLogin) await navigateTo('/pages/login/login', returnsToPage ? { returns: 1 } : {})
  return wantsLogin
}

/**
 * For pages that guests cannot see. Asks guests whether they want to log in, and leaves the page if they decline.
 * With `silent`, leaves it without asking. Returns true if the user is signed in.
 */
export async function requireLoginOrLeave(action = '', { silent = false } = {}): Promise<boolean> {
  if (hasLoginToken()) return true
  const page = topPage()
  if (!silent && (await confirmLogin(action, { returnsToPage: true }))) return false
  if (topPage() !== page) return false
  await goBackOrHome()
  return false
}
