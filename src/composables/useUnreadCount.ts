import { ref } from 'vue'
import { onAppEvent } from '@/platform/events'
import { unreadPoller } from '@/shell/unread-poller'

/** The number of unread messages; 0 until it has loaded. */
export function useUnreadCount() {
  const unreadCount = ref(unreadPoller.getCachedCount())
  onAppEvent('globalUnreadCountUpdate', ({ count }) => (unreadCount.value = count ?? 0))
  return unreadCount
}
