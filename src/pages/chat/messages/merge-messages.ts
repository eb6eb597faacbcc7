import type { ChatMessage } from '@/api/records/chat'
import { isSameId } from '@/api/replies'

/**
 * Inserts the received messages into the existing ones in their order. Messages that are already there do not change.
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
