import { nextTick } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import { showToast } from '@/platform/dialogs'
import { goBackOrHome, navigateTo, redirectTo, topPage } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { showConfirm } from './dialogs'

export const hasLoginToken = () => Boolean(getStorage('token'))

/**
 * Begun with a request, asked once it has failed: whether the login page says why. It opens for whoever has just lost
 * their login, and where the service has rejected a guest.
 */
export function trackLoginExpiry() {
  const wasSignedIn = hasLoginToken()
  return (outcome?: ApiReply) => (wasSignedIn && !hasLoginToken()) || outcome?.response?.status === 401
}

let isDeclined = false
/** Whoever leaves the login page is not sent there again by the page beneath. */
export function skipNextLoginRedirect() {
  isDeclined = true
  void nextTick(() => (isDeclined = false))
}

/** For a page that is nothing without a login: true when the login page takes its place, or both are being left. */
export function redirectGuestToLogin(): boolean {
  if (hasLoginToken()) return false
  if (isDeclined) {
    void goBackOrHome()
    return true
  }
  showToast('请先登录')
  void redirectTo('/pages/login/login')
  return true
}

/**
 * Gate for an action, named by a short verb phrase. True when signed in or on the way to the login page; a reader
 * `returns` from there to what they have written, or to a page that looks anew at who they are.
 */
export async function confirmLogin(action = '', { returns = false } = {}): Promise<boolean> {
  if (hasLoginToken()) return true
  const wantsLogin = await showConfirm(`请先登录后再${action || '进行此操作'}，是否去登录？`)
  if (wantsLogin) await navigateTo('/pages/login/login', returns ? { returns: 1 } : {})
  return wantsLogin
}

/** Gate for a page that cannot be shown without a login: false means that it is being left, or covered by the login page. */
export async function requireLoginOrLeave(action = '', { silent = false } = {}): Promise<boolean> {
  if (hasLoginToken()) return true
  const page = topPage()
  if (!silent && (await confirmLogin(action, { returns: true }))) return false
  if (topPage() !== page) return false
  await goBackOrHome()
  return false
}
