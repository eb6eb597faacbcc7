import { api } from '@/api'
import type { ChatMessage } from '@/api/records/chat'
import type { Id } from '@/api/records/reply'
import { dataOf, findList, isSameId } from '@/api/replies'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { tellOutcome } from '@/shell/tell-outcome'
import type { ChatParts } from '../chat-parts'
import { fetchMessages } from './fetch-messages'

const exchangeQuestion =
  '确定删除这一轮对话吗？\n用户提问和角色回复会一起删除，删除后对话上下文中将不再包含它们。'
const clearingQuestion = '确定要清空当前聊天记录吗？\n角色将失去所有记忆，从 0 开始。'

export function useDeletion({ session: { session }, messages, typewriter }: ChatParts) {
  function remove(ids: readonly Id[]) {
    messages.remove(ids)
    if (ids.some((id) => isSameId(id, typewriter.typing.value))) typewriter.finish()
  }

  /** The question and the reply to it, as they stand on the screen. */
  function exchangeOf(message: ChatMessage) {
    const isQuestion = message.role === 'user'
    const other = messages.messages.value[messages.placeOf(message.id) + (isQuestion ? 1 : -1)]
    return other && (other.role === 'user') !== isQuestion ? [message.id, other.id] : [message.id]
  }

  async function isGone(message: ChatMessage) {
    const page = messages.pageOf(message.id)
    const there = await fetchMessages(session.value.id!, page).catch(() => [message])
    return !there.some(({ id }) => isSameId(id, message.id))
  }

  async function deleteChatExchange(message: ChatMessage) {
    if (!(await showConfirm(exchangeQuestion))) return
    const request = api.deleteChatMessage({ session_id: session.value.id, message_id: message.id })
    const words = { refused: '删除失败', failed: '删除失败，请重试' }
    showLoading('删除中...')
    const reply = await tellOutcome(request, { ...words, isMade: () => isGone(message), tell: showAlert })
    hideLoading()
    if (!reply) return
    const { deleted_ids } = dataOf(reply)
    // Only an answer that was lost has no data.
    remove(findList<Id>(deleted_ids) ?? (reply.data ? [message.id] : exchangeOf(message)))
    showToast('已删除')
  }

  /** What the character says after that is new. */
  const isCleared = () =>
    fetchMessages(session.value.id!).then(
      (there) => !there.some(({ id }) => messages.has(id)),
      () => false,
    )

  async function clearChatHistory(): Promise<boolean> {
    if (!(await showConfirm(clearingQuestion))) return false
    const request = api.clearChatMessages({ session_id: session.value.id })
    const words = { refused: '清空失败', failed: '清空失败，请重试' }
    showLoading('清空中...')
    const reply = await tellOutcome(request, { ...words, isMade: isCleared, tell: showAlert })
    hideLoading()
    if (!reply) return false
    remove(messages.messages.value.map(({ id }) => id))
    showToast('聊天记录已清空')
    return true
  }

  return { deleteChatExchange, clearChatHistory }
}
