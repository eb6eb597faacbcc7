import { listOrEmpty, numberOrZero } from '@/api/replies'
import type { WritingReaction } from '../records'

/** Returns how many users have liked or saved a post or an answer, and whether the signed-in user has (`isOwn`). */
export function reactionState(
  { reactions }: { reactions?: WritingReaction[] } = {},
  name: 'like' | 'favorite',
): { total: number; isFromUser: boolean } {
  const mark = listOrEmpty(reactions).find(({ reaction, side }) => reaction === name && !Number(side))
  return { total: numberOrZero(mark?.total), isFromUser: Number(mark?.mine) === 1 }
}
