import { reactive } from 'vue'
import { api } from '@/api'
import type { Moment } from '@/api/records/moment'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, replyData, recordOrEmpty, replyText } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'

/** The moment with whoever tells it. What is known of them may stand in either. */
function withTeller({ moment, character }: Record<string, any>): Moment {
  const { id, name, portrait_thumb_url, portrait_url } = recordOrEmpty(character)
  return reactive({
    ...moment,
    character_id: id || moment.character_id || moment.target_id,
    character_name: name || moment.character_name,
    character_avatar: portrait_thumb_url || portrait_url || moment.character_portrait,
    _comments: [],
  })
}

/** The moment whose page is open. */
export function useMoment(id: number) {
  async function ask(): Promise<ApiReply> {
    const reply = await api.getMomentById({ moment_id: id })
    const found = replyData(reply)
    if (!found.moment) return isSuccess(reply) ? { code: 0, msg: replyText(reply, '') } : reply
    return { code: 200, data: found }
  }
  return useRemoteValue(ask, withTeller)
}
