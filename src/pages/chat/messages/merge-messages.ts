import type { ChatMessage } from '@/api/records/chat'
import { isSameId } from '@/api/replies'

/**
 * Adds the received messages that are not in the list yet. Each is placed behind the message that precedes it in
 * `received`. Existing messages do not change.
 */
export function mergeMessages(existing: readonly ChatMessage[], received: readonly ChatMessage[]) {
  const merged = [...existing]
  let index = 0
  for (const message of received) {
    const existingIndex = merged.findIndex(({ id }) => isSameId(id, message.id))
    if (existingIndex < 0) merged.splice(index, 0, message)
    else index = existingIndex
    index++
  }
  return merged
}
