import type { ChatMessage } from '@/api/records/chat'
import type { Id } from '@/api/records/reply'
import { usePoll } from '@/composables/usePoll'
import { showAlert } from '@/shell/dialogs'
import { fetchMessages } from '../messages/fetch-messages'
import type { Messages } from '../messages/useMessages'

/** The first words of a character, which it writes when it is met for the first time. */
export function useGreeting(messages: Messages) {
  function take(latest: ChatMessage[]) {
    // Whoever does not wait for it may have a reply before.
    const hasSpoken = latest.some(({ role }) => role === 'user')
    const hasCome = latest.some(
      ({ role, is_greeting }) => Number(is_greeting) === 1 || (role === 'character' && !hasSpoken),
    )
    if (hasCome) messages.joinLatest(latest)
    return hasCome
  }
  const { polling, start } = usePoll((session: Id) => fetchMessages(session), {
    isDone: take,
    every: 2500,
    delay: 2500,
    timeLimit: 240_000,
  })

  async function wait(session: Id) {
    const end = await start(session)
    const hasAnswered = messages.messages.value.some(({ role }) => role !== 'user')
    if (end === 'limit' && !hasAnswered) await showAlert('开场白生成超时，请返回重试')
  }

  return { isPending: polling, wait }
}
