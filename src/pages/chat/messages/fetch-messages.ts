import { api } from '@/api'
import { hasTold } from '@/api/answers'
import type { ChatMessage } from '@/api/records/chat'
import type { Id } from '@/api/records/reply'
import { dataOf, listIn, recordIn, rowsIn } from '@/api/replies'

export const messagesPerPage = 20

/** What the service leaves empty takes the place of nothing. */
const filledIn = (extra: unknown) =>
  Object.fromEntries(Object.entries(recordIn(extra)).filter(([, value]) => value))

export const readMessages = (list: unknown): ChatMessage[] =>
  listIn<ChatMessage>(list).map((message) => ({ ...message, extra: filledIn(message.extra) }))

/** One page, the oldest message first; without a number the latest. A refusal is no page. */
export async function fetchMessages(session_id: Id, page?: number): Promise<ChatMessage[]> {
  const reply = await api.getChatMessages({ session_id, limit: messagesPerPage, page })
  if (!hasTold(reply)) throw reply ?? new Error()
  return readMessages(rowsIn(dataOf(reply), 'messages'))
}
