import { reactive } from 'vue'
import { api } from '@/api'
import type { Moment } from '@/api/records/moment'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, replyData, recordOrEmpty, replyText } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'

/**
 * Adds the character's name and avatar to a moment (a post by a character). The service sends them in `character`, in
 * the moment itself, or in both.
 */
function withCharacter({ moment, character }: Record<string, any>): Moment {
  const { id, name, portrait_thumb_url, portrait_url } = recordOrEmpty(character)
  return reactive({
    ...moment,
    character_id: id || moment.character_id || moment.target_id,
    character_name: name || moment.character_name,
    character_avatar: portrait_thumb_url || portrait_url || moment.character_portrait,
    _comments: [],
  })
}

/** Loads a moment, a post by a character. A successful reply without a moment counts as a refusal. */
export function useMoment(id: number) {
  async function requestMoment(): Promise<ApiReply> {
    const reply = await api.getMomentById({ moment_id: id })
    const found = replyData(reply)
    if (!found.moment) return isSuccess(reply) ? { code: 0, msg: replyText(reply, '') } : reply
    return { code: 200, data: found }
  }
  return useRemoteValue(requestMoment, withCharacter)
}
