import { api } from '@/api'
import type { ChatListEntry } from '@/api/records/creation-center'
import { isSameId } from '@/api/replies'
import { succeedsOrToasts } from './succeeds-or-toasts'
import type { HubItemList } from './useHub'

export const isPinned = ({ is_pinned }: ChatListEntry) => Number(is_pinned) === 1

/** Pins and deletes chats. The list only changes once the service has confirmed it. */
export function useChatActions(list: HubItemList) {
  /** Finds the current row of a chat, since the list may have been reloaded after the user opened the chat's menu. */
  const rowOf = ({ session_id }: ChatListEntry) =>
    list.rows.find((row) => isSameId(row.session_id, session_id))

  async function togglePin(chat: ChatListEntry) {
    const is_pinned = isPinned(chat) ? 0 : 1
    const { session_id } = chat
    const isPinSaved = async () => {
      await list.reload()
      return Number(rowOf(chat)?.is_pinned) === is_pinned
    }
    if (!(await succeedsOrToasts(api.pinCreationChat({ session_id, is_pinned }), '操作失败', isPinSaved)))
      return
    const row = rowOf(chat)
    if (!row) return
    row.is_pinned = is_pinned
    if (is_pinned) list.move(list.rows.indexOf(row), 0)
  }

  async function remove(chat: ChatListEntry) {
    const { session_id } = chat
    const isGone = () => list.isGoneAfterRefresh(chat)
    if (!(await succeedsOrToasts(api.deleteCreationChat({ session_id }), '删除失败', isGone))) return
    list.removeRow(chat)
    if (!list.rows.length) void list.loadMore()
  }

  return { togglePin, remove }
}
