import { takeEndedLogin } from '@/api/ended-login'
import { requestNetworkWords, containsAny, interruptedText } from '@/api/failure-words'
import type { User } from '@/api/records/user'
import type { ApiReply } from '@/api/records/reply'
import { isBareStatus } from '@/api/replies'
import { navigateBack, pageStack, reLaunch, redirectTo, switchTab, topPage } from '@/platform/pages'
import { forgetSearches } from '@/shell/search-history'
import { forgetNotes } from '@/shell/session'

export const isMobileNumber = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** Why the service said no in a reply that did arrive. */
export const refusalText = (reply: ApiReply | undefined, fallback: string): string =>
  [reply?.msg, reply?.data?.msg, reply?.message, reply?.data?.message].find(Boolean) ?? fallback

/** Why a call failed: in the service's words when it has any. */
export function failureText(error: any, fallback: string, lostText = interruptedText) {
  const { msg, message } = error?.response?.data ?? {}
  const text = String(error?.msg || msg || message || error?.message || '')
  if (!text || isBareStatus(text)) return fallback
  return containsAny(text.toLowerCase(), requestNetworkWords) ? lostText : text
}

/** Back to the login page, which lies beneath unless the app was opened on this very page. */
export const backToLogin = () => (pageStack.length > 1 ? navigateBack() : redirectTo('/pages/login/login'))

/**
 * Where a new login leads. Whoever was signed in until the service ended it finds the page beneath as it was left, and
 * so does a guest where the login page was opened with `returns`, since they may have begun to write. For anybody else
 * all pages close, tabs included: they may still show what belongs to another user.
 */
export function wayAfterLogin(user: Partial<User> | undefined, tab: string): () => Promise<void> {
  const ended = takeEndedLogin()
  const here = topPage()
  const asker = pageStack.findIndex(({ query }) => query.returns) - 1
  if (!ended && asker >= 0)
    return async () => {
      if (topPage() === here) await navigateBack(pageStack.length - 1 - asker)
    }
  if (!ended || ended !== String(user?.id ?? user?.user_id)) {
    forgetNotes()
    if (ended) forgetSearches()
    return () => reLaunch(tab)
  }
  if (pageStack.length < 2) return () => switchTab(tab)
  return async () => {
    if (topPage() === here) await navigateBack()
  }
}
