import { api } from '@/api'
import type { Novel } from '@/api/records/novel'
import { accepted, listIn } from '@/api/replies'
import { sendOnce } from './send-once'

type Works = Novel[] | null

/** For a place that does not show the author's works. */
function noteWorks() {
  let works: Works = null
  api.getNovels().then(
    (reply) => accepted(reply) && (works = listIn<Novel>(reply.data)),
    () => {},
  )
  return () => works
}

/** Creates a work. */
export const createOnce = (worksBefore: () => Works = noteWorks()) =>
  sendOnce<{ title: string }, Novel>({
    send: api.createNovel,
    before: worksBefore,
    load: api.getNovels,
    isFrom: (work, { title }) => work.title === title.trim(),
  })
