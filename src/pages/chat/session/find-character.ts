import { api } from '@/api'
import type { ChatListEntry } from '@/api/records/creation-center'
import { isSameId, rowsIn } from '@/api/replies'
import type { PageQuery } from '@/platform/address'
import { getStorage } from '@/platform/storage'

const idIn = (value: unknown) => {
  const id = Math.trunc(Number(value))
  return id > 0 ? id : 0
}

async function findBySession(session: number) {
  const reply = await api.getCreationChats({ page: 1, page_size: 100 }).catch(() => null)
  const chats = rowsIn<ChatListEntry>(reply?.data ?? reply)
  const chat = chats.find(({ session_id }) => isSameId(session_id, session))
  return idIn(chat?.character_id || chat?.target_id)
}

/** Whoever the page was opened for: whoever opens it also notes the character on the device. 0 when nobody is known. */
export async function findCharacter(query: PageQuery): Promise<number> {
  const known = idIn(query.id) || idIn(query.character_id) || idIn(getStorage('chat_entry_character_id'))
  const session = idIn(query.session_id)
  return known || (session ? findBySession(session) : 0)
}
