import { api } from '@/api'
import type { IsWanted } from '@/api/quote'
import type { Moment } from '@/api/records/moment'
import { replyData, recordOrEmpty } from '@/api/replies'
import { enterChat } from '@/components/character/enter-chat'
import { showToast } from '@/platform/dialogs'

async function loadCharacterId(moment: Moment) {
  const reply = await api.getMomentById({ moment_id: moment.id }).catch(() => null)
  const found = replyData(reply)
  const { character_id, target_id } = recordOrEmpty(found.moment)
  return recordOrEmpty(found.character).id || character_id || target_id
}

/**
 * Opens a chat with the AI character who has written a post (a moment). The chat is about this post. If the
 * character's id is missing, it is loaded first.
 */
export async function openMomentChat(moment: Moment, unknownCharacterText: string, isWanted: IsWanted) {
  const knownId = moment.character_id || moment.target_id || moment.characterId
  const id = knownId || (moment.id && (await loadCharacterId(moment)))
  if (!isWanted()) return
  if (!id) return showToast(unknownCharacterText)
  await enterChat(id, { source: 'moment', source_id: moment.id || 0 })
}
