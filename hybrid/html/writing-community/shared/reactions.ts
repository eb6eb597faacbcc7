import { listOrEmpty, numberOrZero } from '@/api/replies'
import type { PostReaction } from '../records'

/** Returns how many users have liked or saved a post or an answer, and whether the signed-in user has. */
export function reactionState(
  { reactions }: { reactions?: PostReaction[] } = {},
  name: 'like' | 'favorite',
): { total: number; hasUserReacted: boolean } {
  const mark = listOrEmpty(reactions).find(({ reaction, side }) => reaction === name && !Number(side))
  return { total: numberOrZero(mark?.total), hasUserReacted: Number(mark?.mine) === 1 }
}
