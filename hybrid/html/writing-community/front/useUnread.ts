import { useEventListener } from '@vueuse/core'
import { ref, watch } from 'vue'
import { apiRequest } from '../request'
import { session } from '../session'
import { isSignedIn } from './signed-in'

/**
 * Whether the signed-in user has unread messages. The website fires `refreshUnreadCount` when this may have changed.
 */
export function useUnread() {
  const hasUnread = ref(false)

  async function loadUnread() {
    if (!isSignedIn()) return void (hasUnread.value = false)
    const reply = await apiRequest('index', 'get_unread_count').catch(() => undefined)
    if (reply) hasUnread.value = Number(reply.unread_count) > 0
  }
  watch(() => session.token, loadUnread, { immediate: true })
  useEventListener(window, 'refreshUnreadCount', loadUnread)
  return hasUnread
}
