import { api } from '@/api'
import type { ChatMessage } from '@/api/records/chat'
import type { Id } from '@/api/records/reply'
import { replyData, parseList, isSameId } from '@/api/replies'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import type { ChatParts } from '../chat-parts'
import { fetchMessages } from './fetch-messages'

const deletionQuestion =
  '确定删除这一轮对话吗？\n用户提问和角色回复会一起删除，删除后对话上下文中将不再包含它们。'
const clearingQuestion = '确定要清空当前聊天记录吗？\n角色将失去所有记忆，从 0 开始。'

export function useDeletion({ session: { chatSession }, messages, typewriter }: ChatParts) {
  function removeFromList(ids: readonly Id[]) {
    messages.remove(ids)
    if (ids.some((id) => isSameId(id, typewriter.typingId.value))) typewriter.finish()
  }

  /** Returns the ids of a message of the user and of the character's reply to it. `message` is one of the two. */
  function exchangeIds(message: ChatMessage) {
    const isQuestion = message.role === 'user'
    const neighbour = messages.list.value[messages.indexOf(message.id) + (isQuestion ? 1 : -1)]
    return neighbour && (neighbour.role === 'user') !== isQuestion ? [message.id, neighbour.id] : [message.id]
  }

  async function checkDeleted(message: ChatMessage) {
    const page = messages.pageOf(message.id)
    const stored = await fetchMessages(chatSession.value.id!, page).catch(() => [message])
    return !stored.some(({ id }) => isSameId(id, message.id))
  }

  async function deleteChatExchange(message: ChatMessage) {
    if (!(await showConfirm(deletionQuestion))) return
    const request = api.deleteChatMessage({ session_id: chatSession.value.id, message_id: message.id })
    const texts = { refusalText: '删除失败', noReplyText: '删除失败，请重试' }
    showLoading('删除中...')
    const reply = await reportOutcome(request, {
      ...texts,
      checkDone: () => checkDeleted(message),
      showMessage: showAlert,
    })
    hideLoading()
    if (!reply) return
    const { deleted_ids } = replyData(reply)
    // If the response was lost, `data` is missing, and with it the ids of the deleted messages. The service deletes a
    // message of the user together with the character's reply, so `exchangeIds` finds both in the list.
    removeFromList(parseList<Id>(deleted_ids) ?? (reply.data ? [message.id] : exchangeIds(message)))
    showToast('已删除')
  }

  /**
   * Returns true if the service has deleted all messages that the app still shows. The service may already have a new
   * message, the character's greeting, so do not check whether the chat is empty.
   */
  const checkCleared = () =>
    fetchMessages(chatSession.value.id!).then(
      (stored) => !stored.some(({ id }) => messages.has(id)),
      () => false,
    )

  async function clearChatHistory(): Promise<boolean> {
    if (!(await showConfirm(clearingQuestion))) return false
    const request = api.clearChatMessages({ session_id: chatSession.value.id })
    const texts = { refusalText: '清空失败', noReplyText: '清空失败，请重试' }
    showLoading('清空中...')
    const reply = await reportOutcome(request, { ...texts, checkDone: checkCleared, showMessage: showAlert })
    hideLoading()
    if (!reply) return false
    removeFromList(messages.list.value.map(({ id }) => id))
    showToast('聊天记录已清空')
    return true
  }

  return { deleteChatExchange, clearChatHistory }
}
