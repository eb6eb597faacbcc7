import { api } from '@/api'
import type { Novel } from '@/api/records/novel'
import { accepted, listIn } from '@/api/replies'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'
import { isSameTitle, sendOnce, type Unanswered } from './send-once'

/** Creates a work. To be called when its wizard begins: what there is by then is not taken for the new work. */
export function createOnce() {
  const key = `unanswered_work:${readUser()?.id ?? ''}`
  let worksBefore: Novel[] | null = null
  api.getNovels().then(
    (reply) => accepted(reply) && (worksBefore = listIn<Novel>(reply.data)),
    () => {},
  )
  return sendOnce<{ title: string }, Novel>({
    send: api.createNovel,
    before: () => worksBefore,
    load: api.getNovels,
    isFrom: (work, { title }) => isSameTitle(work.title, title),
    former: getStorage<Unanswered>(key) || null,
    keep(unanswered) {
      try {
        if (unanswered) setStorage(key, unanswered)
        else removeStorage(key)
      } catch {
        // A device without room remembers only until the app closes.
      }
    },
  })
}
