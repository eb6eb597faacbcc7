import { api } from '@/api'
import { withVerdict } from '@/api/answers'
import type { Portrait } from '@/api/records/oc-character'
import { accepted, isRefused, rowsIn } from '@/api/replies'
import { sendOnce } from '@/composables/send-once'
import { unansweredOnDevice } from '@/composables/unanswered'
import type { CharacterPayload, PaintedPortrait } from '../plan'

interface Confirmation extends CharacterPayload {
  source: 'album_add' | 'edit'
  set_as_display: boolean
}

/**
 * Gives a portrait to its character. To be called when it is shown: what the album holds by then is not taken for it,
 * should the answer be lost.
 */
export function savePortraitOnce({ url, payload }: PaintedPortrait) {
  const { character_id } = payload
  const load = withVerdict(() => api.getCharacterPortraits({ character_id, page: 1, page_size: 100 }))
  let before: Portrait[] | null = null
  load().then(
    (reply) => accepted(reply) && (before = rowsIn<Portrait>(reply.data)),
    () => {},
  )
  return sendOnce<Confirmation, Portrait>({
    send: api.confirmCharacter,
    before: () => before,
    load,
    isFrom: () => true,
    isCreated: (reply) => !isRefused(reply),
    identity: () => url,
    ...unansweredOnDevice('unanswered_portrait'),
  })
}
