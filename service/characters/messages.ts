import type { Store } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import type { ChatRow } from './rows.ts'

export function deleteMessages(store: Store, chat: ChatRow) {
  for (const { id, chat_id } of rowsOf(store.chatMessages))
    if (chat_id === chat.id) delete store.chatMessages[id]
}
