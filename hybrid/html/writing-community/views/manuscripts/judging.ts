import { listOrEmpty, numberOrZero } from '@/api/replies'
import { markOn } from '../../shared/marks'
import { sides, type Manuscript, type Side } from './manuscript'

const voteFor = ({ reactions }: Manuscript, wanted: Side) =>
  listOrEmpty(reactions).find(({ reaction, side }) => reaction === 'vote' && Number(side) === wanted)

/** The side that the reader has voted for; 0 as long as they have not. */
export const ownSide = (post: Manuscript | undefined): Side | 0 =>
  sides.find((side) => post && Number(voteFor(post, side)?.mine) === 1) ?? 0

export const isFavorite = (post: Manuscript | undefined) => markOn(post, 'favorite').isOwn

/** Votes and the points of gifts. */
const scoreOf = (post: Manuscript, wanted: Side) =>
  numberOrZero(voteFor(post, wanted)?.total) +
  numberOrZero(listOrEmpty(post.gift_points).find(({ side }) => Number(side) === wanted)?.points)

/** How many of a hundred points a side has; nothing before there are any. */
export function rateOf(post: Manuscript | undefined, side: Side): number | undefined {
  const [support, rewrite] = post ? sides.map((side) => scoreOf(post, side)) : [0, 0]
  if (!(support + rewrite > 0)) return undefined
  const rate = Math.round((100 * support) / (support + rewrite))
  return side === 1 ? rate : 100 - rate
}

/** The same manuscript with a vote of its reader, which the service may have known already. */
export function withVote(post: Manuscript, side: Side, isNew: boolean): Manuscript {
  const before = voteFor(post, side)
  const total = Math.max(1, Number(before?.total ?? 0) + (isNew ? 1 : 0))
  const others = listOrEmpty(post.reactions).filter((reaction) => reaction !== before)
  return { ...post, reactions: [...others, { reaction: 'vote', side, total, mine: 1 }] }
}
