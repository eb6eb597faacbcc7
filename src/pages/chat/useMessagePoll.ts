import type { ChatMessage } from '@/api/records/chat'
import { usePoll } from '@/composables/usePoll'
import { useStillWanted } from '@/composables/useStillWanted'
import { fetchMessages } from './messages/fetch-messages'
import type { Session } from './session/useSession'

/**
 * For a request whose response was lost: the service may have carried it out and charged for it. `pollMessages` loads
 * a page of messages every few seconds until `isDone` finds the result, at most for 15 seconds.
 */
export function useMessagePoll({ chatSession }: Session) {
  const isWanted = useStillWanted()

  return function pollMessages(isDone: (received: ChatMessage[]) => boolean, page = () => 1) {
    // Each call starts a poll of its own, because the app may be waiting for several messages at the same time.
    const { start } = usePoll(() => fetchMessages(chatSession.value.id!, page()), {
      handleReply: (received) => !isWanted() || isDone(received),
      intervalMs: 2500,
      canOverlap: true,
      timeLimitMs: 15_000,
    })
    return start()
  }
}
