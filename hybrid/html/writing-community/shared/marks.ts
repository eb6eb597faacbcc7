import { listOrEmpty, numberOrZero } from '@/api/replies'
import type { WritingReaction } from '../records'

/** How many like or keep something, and whether its reader does. */
export function markOn(
  { reactions }: { reactions?: WritingReaction[] } = {},
  name: 'like' | 'favorite',
): { total: number; isOwn: boolean } {
  const mark = listOrEmpty(reactions).find(({ reaction, side }) => reaction === name && !Number(side))
  return { total: numberOrZero(mark?.total), isOwn: Number(mark?.mine) === 1 }
}
