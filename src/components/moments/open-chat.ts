import { api } from '@/api'
import type { StillWanted } from '@/api/quote'
import type { Moment } from '@/api/records/moment'
import { replyData, recordOrEmpty } from '@/api/replies'
import { enterChat } from '@/components/character/enter-chat'
import { showToast } from '@/platform/dialogs'

async function findTeller(moment: Moment) {
  const reply = await api.getMomentById({ moment_id: moment.id }).catch(() => null)
  const found = replyData(reply)
  const { character_id, target_id } = recordOrEmpty(found.moment)
  return recordOrEmpty(found.character).id || character_id || target_id
}

/** A chat with whoever has told the moment, about it. */
export async function openChat(moment: Moment, unknownText: string, isWanted: StillWanted) {
  const known = moment.character_id || moment.target_id || moment.characterId
  const id = known || (moment.id && (await findTeller(moment)))
  if (!isWanted()) return
  if (!id) return showToast(unknownText)
  await enterChat(id, { source: 'moment', source_id: moment.id || 0 })
}
