import { api } from '@/api'
import { withSuccessFlag } from '@/api/outcomes'
import type { Portrait } from '@/api/records/oc-character'
import { isSuccess, isRefused, rowsOrEmpty } from '@/api/replies'
import { createOnceSender } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'
import type { CharacterPayload, PaintedPortrait } from '../plan'

interface SavePortraitRequest extends CharacterPayload {
  source: 'album_add' | 'edit'
  set_as_display: boolean
}

/**
 * Returns a function that saves a new portrait to its character, without saving it twice if a reply is lost.
 * `createPortraitSaver` loads the existing portraits, so call it before the user can save the new one. After a lost
 * reply, the app loads the portraits again: one that did not exist before is the new one.
 */
export function createPortraitSaver({ url, payload }: PaintedPortrait) {
  const { character_id } = payload
  const loadRows = withSuccessFlag(() => api.getCharacterPortraits({ character_id, page: 1, page_size: 100 }))
  let existingPortraits: Portrait[] | null = null
  loadRows().then(
    (reply) => isSuccess(reply) && (existingPortraits = rowsOrEmpty<Portrait>(reply.data)),
    () => {},
  )
  return createOnceSender<SavePortraitRequest, Portrait>({
    send: api.confirmCharacter,
    existingRows: () => existingPortraits,
    loadRows,
    isCreatedFrom: () => true,
    confirmsCreation: (reply) => !isRefused(reply),
    retryKey: () => url,
    ...pendingOnDevice('unanswered_portrait'),
  })
}
