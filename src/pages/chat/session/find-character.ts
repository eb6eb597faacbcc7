import { api } from '@/api'
import type { ChatListEntry } from '@/api/records/creation-center'
import { isSameId, rowsOrEmpty } from '@/api/replies'
import type { PageQuery } from '@/platform/address'
import { getStorage } from '@/platform/storage'

const parseId = (value: unknown) => {
  const id = Math.trunc(Number(value))
  return id > 0 ? id : 0
}

async function findIdBySession(sessionId: number) {
  const reply = await api.getCreationChats({ page: 1, page_size: 100 }).catch(() => null)
  const chats = rowsOrEmpty<ChatListEntry>(reply?.data ?? reply)
  const chat = chats.find(({ session_id }) => isSameId(session_id, sessionId))
  return parseId(chat?.character_id || chat?.target_id)
}

/**
 * Finds the id of the character to chat with. Looks in the page's address first, then in the device's storage (where
 * the previous page may have saved it), then in the user's list of chats. Returns 0 if there is none.
 */
export async function findCharacterId(query: PageQuery): Promise<number> {
  const knownId =
    parseId(query.id) || parseId(query.character_id) || parseId(getStorage('chat_entry_character_id'))
  const sessionId = parseId(query.session_id)
  return knownId || (sessionId ? findIdBySession(sessionId) : 0)
}
