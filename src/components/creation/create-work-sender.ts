import { api } from '@/api'
import type { NewWork, Novel } from '@/api/records/novel'
import { isSuccess, listOrEmpty } from '@/api/replies'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'

/**
 * Returns a function that creates a work, but never creates it twice. Call this when the wizard opens: the works that
 * exist by then are loaded, so that the new work can be recognised if the reply to its creation is lost.
 */
export function createWorkSender() {
  let existingWorks: Novel[] | null = null
  api.getNovels().then(
    (reply) => isSuccess(reply) && (existingWorks = listOrEmpty<Novel>(reply.data)),
    () => {},
  )
  return createOnceSender<NewWork, Novel>({
    send: api.createNovel,
    existingRows: () => existingWorks,
    loadRows: api.getNovels,
    isCreatedFrom: (work, { title }) => isSameTrimmed(work.title, title),
    ...pendingOnDevice('unanswered_work'),
  })
}
