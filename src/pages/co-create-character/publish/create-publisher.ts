import { api } from '@/api'
import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { Id } from '@/api/records/reply'
import { isSuccess, replyData, recordOrEmpty } from '@/api/replies'
import { createOnceSender } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'
import type { CharacterPlan } from '../plan'

interface Publication {
  character_id: Id
  publish_type: CharacterPlan['publishType']
}

/**
 * Loads whether the character is private or open for co-creation (other users may use it in their stories). The
 * result is a list, as `createOnceSender` expects it.
 */
async function loadPublishType({ character_id }: Pick<Publication, 'character_id'>) {
  const outcome = await outcomeOf(api.getCharacterDetail({ character_id }))
  if (isOutcomeUnknown(outcome)) throw outcome
  const { publish_type } = recordOrEmpty(replyData(outcome).character)
  return { code: 200, data: publish_type ? [{ id: publish_type as string }] : [] }
}

/**
 * Returns a function that publishes a character. If the reply is lost, that function checks whether the character's
 * `publish_type` has changed, so that the character is not published twice.
 *
 * Call `createPublisher` before the user publishes: it loads the old `publish_type` for this comparison.
 */
export function createPublisher(character_id: Id) {
  let initialRows: { id: string }[] | null = null
  loadPublishType({ character_id }).then(
    ({ data }) => (initialRows = data),
    () => {},
  )
  return createOnceSender<Publication, { id: string }>({
    send: (sent) => api.publishCharacter({ ...sent, parts: {}, bones: [], face_params: {}, styles: {} }),
    existingRows: () => initialRows,
    loadRows: loadPublishType,
    isCreatedFrom: ({ id }, { publish_type }) => id === publish_type,
    confirmsCreation: isSuccess,
    // Publishing a character twice creates nothing twice. So the user is not asked before a retry.
    findBeforeRetry: (_, findResult) => findResult(),
    ...pendingOnDevice('unanswered_character'),
  })
}
