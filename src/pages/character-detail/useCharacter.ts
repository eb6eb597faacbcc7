import { reactive } from 'vue'
import { api } from '@/api'
import type { CharacterDetail, OcCharacter } from '@/api/records/oc-character'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, replyData, replyText } from '@/api/replies'
import { samplePortraitTone } from '@/components/character/tone/portrait-tone'
import { useRemoteValue } from '@/composables/useRemoteValue'
import type { Rgb } from '@/view-modules/picture-colour'
import { useGugu } from './gugu/useGugu'

/** Somebody with the colour of their portrait. */
export interface Visited extends CharacterDetail {
  tone: Rgb
}
export type Visit = ReturnType<typeof useCharacter>

/** The character whose page is open. */
export function useCharacter(id: number) {
  async function ask(): Promise<ApiReply> {
    const reply = await api.getCharacterDetail({ character_id: id })
    const found = replyData(reply)
    if (!found.character) return isSuccess(reply) ? { code: 404, msg: replyText(reply, '') } : reply
    const character = { ...found.character, id }
    return { code: 200, data: { ...found, character, tone: await samplePortraitTone(character) } }
  }
  const gugu = useGugu(id)
  const {
    value: visited,
    setValue,
    ...answer
  } = useRemoteValue<Visited>(ask, (data) => {
    gugu.points.take(data.gugu)
    return data
  })

  /** As the service has told or taken it. */
  function change({
    character,
    ...part
  }: Partial<Omit<Visited, 'character'>> & { character?: Partial<OcCharacter> }) {
    const before = visited.value!
    setValue({ ...before, ...part, character: { ...before.character, ...character } })
  }

  return reactive({ id, visited, ...answer, change, gugu })
}
