import { listOrEmpty, numberOrZero } from '@/api/replies'
import { reactionState } from '../../shared/reactions'
import { sides, type Manuscript, type VoteSide } from './manuscript'

const voteRecordOf = ({ reactions }: Manuscript, wanted: VoteSide) =>
  listOrEmpty(reactions).find(({ reaction, side }) => reaction === 'vote' && Number(side) === wanted)

/** The reader's vote: 1 for 值得封神 (praise), -1 for 建议重写 (rewrite), 0 if the reader has not voted. */
export const votedSideOf = (post: Manuscript | undefined): VoteSide | 0 =>
  sides.find((side) => post && Number(voteRecordOf(post, side)?.mine) === 1) ?? 0

export const isFavorite = (post: Manuscript | undefined) => reactionState(post, 'favorite').hasUserReacted

/** The votes for a side (praise or rewrite) plus its gift points. One point counts as much as one vote. */
const scoreOf = (post: Manuscript, wanted: VoteSide) =>
  numberOrZero(voteRecordOf(post, wanted)?.total) +
  numberOrZero(listOrEmpty(post.gift_points).find(({ side }) => Number(side) === wanted)?.points)

/** The percentage of all votes and gift points that a side has; undefined if there are none. */
export function percentOf(post: Manuscript | undefined, side: VoteSide): number | undefined {
  const [support, rewrite] = post ? sides.map((side) => scoreOf(post, side)) : [0, 0]
  if (!(support + rewrite > 0)) return undefined
  const percent = Math.round((100 * support) / (support + rewrite))
  return side === 1 ? percent : 100 - percent
}

/**
 * Returns the manuscript with the reader's vote added. `isNew` is false if the service had already counted this vote,
 * which must not be counted twice.
 */
export function withVote(post: Manuscript, side: VoteSide, isNew: boolean): Manuscript {
  const previousVotes = voteRecordOf(post, side)
  const total = Math.max(1, Number(previousVotes?.total ?? 0) + (isNew ? 1 : 0))
  const otherReactions = listOrEmpty(post.reactions).filter((reaction) => reaction !== previousVotes)
  return { ...post, reactions: [...otherReactions, { reaction: 'vote', side, total, mine: 1 }] }
}
