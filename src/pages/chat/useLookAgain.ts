import type { ChatMessage } from '@/api/records/chat'
import { usePoll } from '@/composables/usePoll'
import { useStillWanted } from '@/composables/useStillWanted'
import { fetchMessages } from './messages/fetch-messages'
import type { Session } from './session/useSession'

/**
 * A request without an answer may have been carried out, and paid for. Before anybody hears that it has failed, what
 * has come of it is looked for on a page of the messages, until `isThere` or for a while.
 */
export function useLookAgain({ session }: Session) {
  const isWanted = useStillWanted()

  return function lookAgain(isThere: (found: ChatMessage[]) => boolean, page = () => 1) {
    // Each has a poll of its own: several replies may be said again at once.
    const { start } = usePoll(() => fetchMessages(session.value.id!, page()), {
      isDone: (found) => !isWanted() || isThere(found),
      every: 2500,
      overlaps: true,
      timeLimit: 15_000,
    })
    return start()
  }
}
