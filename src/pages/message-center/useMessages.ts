import { reactive, ref, watch } from 'vue'
import { api } from '@/api'
import { outcomeOf, refusalReason } from '@/api/outcomes'
import type { Notification } from '@/api/records/notification'
import { isSuccess, rowsOrEmpty } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import { hasLoginToken } from '@/shell/login-gates'
import { unreadPoller } from '@/shell/unread-poller'

export const filterLabels = { all: '全部', unread: '未读', read: '已读' }
export type Filter = keyof typeof filterLabels
const isReadParams = { all: undefined, unread: '0', read: '1' }

export const isUnread = ({ is_read }: Notification) => !Number(is_read)

export function useMessages() {
  const filter = ref<Filter>('all')
  const hasNewMessages = ref(false)
  onAppEvent('globalUnreadCountUpdate', ({ hasNew }) => (hasNewMessages.value ||= Boolean(hasNew)))

  /** Ids of the messages that the user has read here. A reply of the service may still contain them as unread. */
  const readIds = new Set<string>()
  const withReadState = (message: Notification): Notification =>
    readIds.has(String(message.id)) ? { ...message, is_read: 1 } : message

  const list = reactive(
    usePagedList<Notification>(
      async ({ page }) => {
        const is_read = isReadParams[filter.value]
        const reply = await api.getNotifications({ page, page_size: 20, is_read })
        if (page === 1) hasNewMessages.value = false
        return reply
      },
      { readRows: (data) => rowsOrEmpty<Notification>(data).map(withReadState) },
    ),
  )
  watch(filter, list.clearAndReload)

  function markReadOnScreen(messages: Notification[]) {
    for (const message of messages.filter(isUnread)) {
      message.is_read = 1
      readIds.add(String(message.id))
      if (filter.value === 'unread') list.noteRowLeftList()
    }
  }

  function markRead(message: Notification) {
    if (!isUnread(message)) return
    markReadOnScreen([message])
    void unreadPoller.noteRead(1, api.markNotificationRead(message.id))
  }

  async function markAllRead() {
    const request = api.markAllNotificationsRead()
    const reply = await outcomeOf(request)
    if (!hasLoginToken()) return
    if (!isSuccess(reply)) return showToast(refusalReason(reply, '操作失败，请重试'))
    markReadOnScreen(list.rows)
    void unreadPoller.noteRead(Infinity, request)
  }

  return { filter, hasNewMessages, list, markRead, markAllRead }
}
