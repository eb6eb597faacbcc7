import { navigateTo } from '@/platform/pages'
import { openLink, openUserProfile } from '@/shell/link-router'
import type { BridgeMessage } from '../useBridge'

const isId = (id: unknown) => Number.isSafeInteger(Number(id)) && Number(id) > 0

/**
 * Opens the page of the app that a message from the community asks for. The community is a web page in an iframe, and
 * cannot open the app's pages itself.
 */
export function openFromCommunity({ target, userId, url }: BridgeMessage) {
  if (target === 'profile' && isId(userId)) openUserProfile({ user_id: userId }, { tab: 'community' })
  if (target === 'login') void navigateTo('/pages/login/login', { returns: 1 })
  if (target === 'calls-search') void navigateTo('/pages/search/search', { type: 'calls' })
  if (target === 'activity-link' && /^https?:/i.test(String(url))) openLink(url, { requireAuth: false })
}
