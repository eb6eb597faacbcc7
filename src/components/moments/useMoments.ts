import { reactive, watch } from 'vue'
import type { Moment } from '@/api/records/moment'
import { listOrEmpty, rowsOrEmpty } from '@/api/replies'
import { usePagedList, type PageRequest } from '@/composables/usePagedList'
import { useMomentReactions } from './useMomentReactions'

interface MomentList {
  load: (request: PageRequest) => Promise<unknown>
  pageSize: number
  likeFailedText: string
}

/** What characters have told, each with its first comments. */
export function useMoments({ load, pageSize, likeFailedText }: MomentList) {
  const talk = useMomentReactions(likeFailedText)
  const moments = reactive(
    usePagedList<Moment>(load, {
      pageSize,
      rows: (data) =>
        rowsOrEmpty(data).map((moment) => ({ ...moment, _comments: listOrEmpty(moment.comments) })),
    }),
  )
  watch(
    () => moments.rows,
    (rows, before) => rows.filter((moment) => !before.includes(moment)).forEach(talk.loadPreview),
  )
  return { moments, ...talk }
}
