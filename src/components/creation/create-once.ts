import { api } from '@/api'
import type { Novel } from '@/api/records/novel'
import { sendOnce } from './send-once'

/** Creates a work. */
export const createOnce = (worksBefore: () => Novel[] | null) =>
  sendOnce<{ title: string }, Novel>({
    send: api.createNovel,
    before: worksBefore,
    load: api.getNovels,
    isFrom: (work, { title }) => work.title === title.trim(),
  })
