import { reactive } from 'vue'
import { api } from '@/api'
import type { CharacterDetail, OcCharacter } from '@/api/records/oc-character'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, replyData, replyText } from '@/api/replies'
import { samplePortraitTone } from '@/components/character/tone/portrait-tone'
import { useRemoteValue } from '@/composables/useRemoteValue'
import type { Rgb } from '@/view-modules/picture-colour'
import { useGugu } from './gugu/useGugu'

/** The reply of the service, with the colour of the portrait. The page takes its theme from that colour. */
export interface DetailWithColour extends CharacterDetail {
  portraitColour: Rgb
}
export type CharacterState = ReturnType<typeof useCharacter>

/** Loads the character of a page, and holds the state that the parts of the page share. */
export function useCharacter(id: number) {
  async function loadDetail(): Promise<ApiReply> {
    const reply = await api.getCharacterDetail({ character_id: id })
    const found = replyData(reply)
    if (!found.character) return isSuccess(reply) ? { code: 404, msg: replyText(reply, '') } : reply
    const character = { ...found.character, id }
    return { code: 200, data: { ...found, character, portraitColour: await samplePortraitTone(character) } }
  }
  const gugu = useGugu(id)
  const {
    value: detail,
    setValue,
    ...requestState
  } = useRemoteValue<DetailWithColour>(loadDetail, (data) => {
    gugu.points.merge(data.gugu)
    return data
  })

  /** Merges new data from the service into the loaded character, such as the number of likes after a tap. */
  function mergeDetail({
    character,
    ...part
  }: Partial<Omit<DetailWithColour, 'character'>> & { character?: Partial<OcCharacter> }) {
    const before = detail.value!
    setValue({ ...before, ...part, character: { ...before.character, ...character } })
  }

  return reactive({ id, detail, ...requestState, mergeDetail, gugu })
}
