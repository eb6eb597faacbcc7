import type { ChatMessage } from '@/api/records/chat'
import { isSameId } from '@/api/replies'

/** Puts what was received among what is held, each message once. Those held stay as they are. */
export function joinMessages(held: readonly ChatMessage[], received: readonly ChatMessage[]) {
  const joined = [...held]
  let place = 0
  for (const message of received) {
    const known = joined.findIndex(({ id }) => isSameId(id, message.id))
    if (known < 0) joined.splice(place, 0, message)
    else place = known
    place++
  }
  return joined
}
