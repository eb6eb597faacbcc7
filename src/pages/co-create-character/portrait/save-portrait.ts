import { api } from '@/api'
import { withSuccessFlag } from '@/api/outcomes'
import type { Portrait } from '@/api/records/oc-character'
import { isSuccess, isRefused, rowsOrEmpty } from '@/api/replies'
import { sendOnce } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'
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
  const loadRows = withSuccessFlag(() => api.getCharacterPortraits({ character_id, page: 1, page_size: 100 }))
  let before: Portrait[] | null = null
  loadRows().then(
    (reply) => isSuccess(reply) && (before = rowsOrEmpty<Portrait>(reply.data)),
    () => {},
  )
  return sendOnce<Confirmation, Portrait>({
    send: api.confirmCharacter,
    existingRows: () => before,
    loadRows,
    isCreatedFrom: () => true,
    confirmsCreation: (reply) => !isRefused(reply),
    compareBy: () => url,
    ...pendingOnDevice('unanswered_portrait'),
  })
}
