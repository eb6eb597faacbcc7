import { api } from '@/api'
import { hasRequestedData } from '@/api/outcomes'
import type { ChatMessage } from '@/api/records/chat'
import type { Id } from '@/api/records/reply'
import { replyData, listOrEmpty, recordOrEmpty, rowsOrEmpty } from '@/api/replies'

export const messagesPerPage = 20

/** The service may send empty fields, which must not replace values that the app already has. */
const withoutEmptyFields = (extra: unknown) =>
  Object.fromEntries(Object.entries(recordOrEmpty(extra)).filter(([, value]) => value))

export const readMessages = (list: unknown): ChatMessage[] =>
  listOrEmpty<ChatMessage>(list).map((message) => ({ ...message, extra: withoutEmptyFields(message.extra) }))

/**
 * Loads one page of messages, with the oldest message of the page first. Page 1, the default, holds the latest
 * messages. Throws if the service refuses.
 */
export async function fetchMessages(session_id: Id, page?: number): Promise<ChatMessage[]> {
  const reply = await api.getChatMessages({ session_id, limit: messagesPerPage, page })
  if (!hasRequestedData(reply)) throw reply ?? new Error()
  return readMessages(rowsOrEmpty(replyData(reply), 'messages'))
}
