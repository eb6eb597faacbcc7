import type { ChatMessage } from '@/api/records/chat'
import type { Id } from '@/api/records/reply'
import { usePoll } from '@/composables/usePoll'
import { showAlert } from '@/shell/dialogs'
import { fetchMessages } from '../messages/fetch-messages'
import type { Messages } from '../messages/useMessages'

/** Waits for the greeting that the character writes when a chat is opened for the first time. */
export function useGreeting(messages: Messages) {
  /** Adds the greeting to the list. Returns false if it is not among the latest messages yet. */
  function addGreeting(latest: ChatMessage[]) {
    // If the user has already written, a message of the character may be a reply and not the greeting.
    const hasUserWritten = latest.some(({ role }) => role === 'user')
    const hasGreeting = latest.some(
      ({ role, is_greeting }) => Number(is_greeting) === 1 || (role === 'character' && !hasUserWritten),
    )
    if (hasGreeting) messages.mergeLatest(latest)
    return hasGreeting
  }
  const { polling, start } = usePoll((sessionId: Id) => fetchMessages(sessionId), {
    handleReply: addGreeting,
    intervalMs: 2500,
    delayMs: 2500,
    timeLimitMs: 240_000,
  })

  async function pollChatGreeting(sessionId: Id) {
    const endReason = await start(sessionId)
    const hasReply = messages.list.value.some(({ role }) => role !== 'user')
    if (endReason === 'limit' && !hasReply) await showAlert('开场白生成超时，请返回重试')
  }

  return { isPending: polling, waitAndShow: pollChatGreeting }
}
