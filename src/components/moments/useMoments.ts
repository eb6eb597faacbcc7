import { reactive, watch } from 'vue'
import type { Moment } from '@/api/records/moment'
import { listOrEmpty, rowsOrEmpty } from '@/api/replies'
import { usePagedList, type PageRequest } from '@/composables/usePagedList'
import { useMomentReactions } from './useMomentReactions'

interface MomentListOptions {
  load: (request: PageRequest) => Promise<unknown>
  pageSize: number
  likeFailedText: string
}

/** A list of moments, which are posts of AI characters. The first comments on each moment are loaded as well. */
export function useMoments({ load, pageSize, likeFailedText }: MomentListOptions) {
  const reactions = useMomentReactions(likeFailedText)
  const moments = reactive(
    usePagedList<Moment>(load, {
      pageSize,
      readRows: (data) =>
        rowsOrEmpty(data).map((moment) => ({ ...moment, _comments: listOrEmpty(moment.comments) })),
    }),
  )
  watch(
    () => moments.rows,
    (rows, before) => rows.filter((moment) => !before.includes(moment)).forEach(reactions.loadFirstComments),
  )
  return { moments, ...reactions }
}
