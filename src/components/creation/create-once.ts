import { api } from '@/api'
import type { NewWork, Novel } from '@/api/records/novel'
import { isSuccess, listOrEmpty } from '@/api/replies'
import { isSameTitle, sendOnce } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'

/** Creates a work. To be called when its wizard begins: what there is by then is not taken for the new work. */
export function createOnce() {
  let worksBefore: Novel[] | null = null
  api.getNovels().then(
    (reply) => isSuccess(reply) && (worksBefore = listOrEmpty<Novel>(reply.data)),
    () => {},
  )
  return sendOnce<NewWork, Novel>({
    send: api.createNovel,
    existingRows: () => worksBefore,
    loadRows: api.getNovels,
    isCreatedFrom: (work, { title }) => isSameTitle(work.title, title),
    ...pendingOnDevice('unanswered_work'),
  })
}
