import { api } from '@/api'
import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { Id } from '@/api/records/reply'
import { isSuccess, replyData, recordOrEmpty } from '@/api/replies'
import { sendOnce } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'
import type { CharacterPlan } from '../plan'

interface Publication {
  character_id: Id
  publish_type: CharacterPlan['publishType']
}

/** The way in which somebody is published, if any, as a list of one. */
async function wayOf({ character_id }: Pick<Publication, 'character_id'>) {
  const outcome = await outcomeOf(api.getCharacterDetail({ character_id }))
  if (isOutcomeUnknown(outcome)) throw outcome
  const { publish_type } = recordOrEmpty(replyData(outcome).character)
  return { code: 200, data: publish_type ? [{ id: publish_type as string }] : [] }
}

/**
 * Publishes a character. To be called while it is a draft: only what changes afterwards tells that it was published,
 * should the answer be lost, since a draft may look like a private character.
 */
export function publishOnce(character_id: Id) {
  let before: { id: string }[] | null = null
  wayOf({ character_id }).then(
    ({ data }) => (before = data),
    () => {},
  )
  return sendOnce<Publication, { id: string }>({
    send: (sent) => api.publishCharacter({ ...sent, parts: {}, bones: [], face_params: {}, styles: {} }),
    existingRows: () => before,
    loadRows: wayOf,
    isCreatedFrom: ({ id }, { publish_type }) => id === publish_type,
    confirmsCreation: isSuccess,
    ...pendingOnDevice('unanswered_character'),
  })
}
