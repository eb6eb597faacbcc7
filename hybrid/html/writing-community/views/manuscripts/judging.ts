import { listOrEmpty, numberOrZero } from '@/api/replies'
import { reactionState } from '../../shared/reactions'
import { sides, type Manuscript, type Side } from './manuscript'

const votesFor = ({ reactions }: Manuscript, wanted: Side) =>
  listOrEmpty(reactions).find(({ reaction, side }) => reaction === 'vote' && Number(side) === wanted)

/** The side for which the reader has voted; 0 if they have not voted. */
export const votedSideOf = (post: Manuscript | undefined): Side | 0 =>
  sides.find((side) => post && Number(votesFor(post, side)?.mine) === 1) ?? 0

export const isFavorite = (post: Manuscript | undefined) => reactionState(post, 'favorite').isOwn

/** The votes for a side plus its gift points. One point counts as much as one vote. */
const scoreOf = (post: Manuscript, wanted: Side) =>
  numberOrZero(votesFor(post, wanted)?.total) +
  numberOrZero(listOrEmpty(post.gift_points).find(({ side }) => Number(side) === wanted)?.points)

/** The percentage of all votes and gift points that a side has; undefined if there are none. */
export function percentOf(post: Manuscript | undefined, side: Side): number | undefined {
  const [support, rewrite] = post ? sides.map((side) => scoreOf(post, side)) : [0, 0]
  if (!(support + rewrite > 0)) return undefined
  const percent = Math.round((100 * support) / (support + rewrite))
  return side === 1 ? percent : 100 - percent
}

/**
 * Returns the manuscript with the reader's vote added. `isNew` is false if the service had already counted this vote,
 * which must not be counted twice.
 */
export function withVote(post: Manuscript, side: Side, isNew: boolean): Manuscript {
  const before = votesFor(post, side)
  const total = Math.max(1, Number(before?.total ?? 0) + (isNew ? 1 : 0))
  const others = listOrEmpty(post.reactions).filter((reaction) => reaction !== before)
  return { ...post, reactions: [...others, { reaction: 'vote', side, total, mine: 1 }] }
}
