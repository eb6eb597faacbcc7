import type { ChatMessage } from '@/api/records/chat'
import type { Id } from '@/api/records/reply'
import { usePoll } from '@/composables/usePoll'
import { fetchMessages } from './messages/fetch-messages'
import type { Session } from './session/useSession'

/**
 * A request without an answer may have been carried out, and paid for. Before anybody hears that it has failed, what
 * has come of it is looked for among the latest messages, until `isThere` or for a while.
 */
export function useLookAgain({ session }: Session) {
  let look: (latest: ChatMessage[]) => boolean
  const { start } = usePoll((id: Id) => fetchMessages(id), {
    isDone: (latest) => look(latest),
    every: 2500,
    overlaps: true,
    timeLimit: 15_000,
  })

  return function lookAgain(isThere: typeof look) {
    look = isThere
    return start(session.value.id!)
  }
}
