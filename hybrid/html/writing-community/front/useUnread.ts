import { useEventListener } from '@vueuse/core'
import { ref, watch } from 'vue'
import { serviceRequest } from '../request'
import { session } from '../session'
import { isSignedIn } from './signed-in'

/** Whether messages wait for whoever is signed in. The website says when that may have changed. */
export function useUnread() {
  const hasUnread = ref(false)

  async function ask() {
    if (!isSignedIn()) return void (hasUnread.value = false)
    const counted = await serviceRequest('index', 'get_unread_count').catch(() => undefined)
    if (counted) hasUnread.value = Number(counted.unread_count) > 0
  }
  watch(() => session.token, ask, { immediate: true })
  useEventListener(window, 'refreshUnreadCount', ask)
  return hasUnread
}
