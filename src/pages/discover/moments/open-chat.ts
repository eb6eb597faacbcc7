import { api } from '@/api'
import type { StillWanted } from '@/api/quote'
import type { Moment } from '@/api/records/moment'
import { recordIn } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'

async function findTeller(moment: Moment) {
  const reply = await api.getMomentById({ moment_id: moment.id }).catch(() => null)
  const found = recordIn(reply?.data ?? reply)
  const { character_id, target_id } = recordIn(found.moment)
  return recordIn(found.character).id || character_id || target_id
}

/** A chat with whoever has told the moment, about it. */
export async function openChat(moment: Moment, isWanted: StillWanted) {
  const known = moment.character_id || moment.target_id || moment.characterId
  const id = known || (moment.id && (await findTeller(moment)))
  if (!isWanted()) return
  if (!id) return showToast('未能识别角色，请到角色页发起对话')
  setStorage('chat_entry_character_id', id)
  await navigateTo('/pages/chat/chat', { id, source: 'moment', source_id: moment.id || 0 })
}
