import type { OpenCall } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import type { MarkRow } from './rows.ts'

type Marked = Pick<MarkRow, 'post_id' | 'answer_id'>

export const markOf = ({ store, user }: OpenCall, { post_id, answer_id }: Marked, reaction: string) =>
  rowsOf(store.postMarks).find(
    (mark) =>
      mark.user_id === user?.id &&
      mark.post_id === post_id &&
      mark.answer_id === answer_id &&
      mark.reaction === reaction,
  )

/** How many like and keep it, and whether the reader does. */
export const reactionsOf = (
  call: OpenCall,
  marked: Marked,
  counts: { like_count: number; favorite_count: number },
) =>
  (['like', 'favorite'] as const).map((reaction) => ({
    reaction,
    side: 0,
    total: counts[`${reaction}_count`],
    mine: markOf(call, marked, reaction) ? 1 : 0,
  }))
