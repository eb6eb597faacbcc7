import { Refusal, type Call, type OpenCall } from '../core/call.ts'
import { addRow, rowsOf } from '../core/rows.ts'
import { timeText } from '../core/times.ts'
import type { MarkRow, PostRow } from './rows.ts'

type MarkTarget = Pick<MarkRow, 'post_id' | 'answer_id'>
type Counts = Pick<PostRow, 'like_count' | 'favorite_count'>

const markOf = ({ store, user }: OpenCall, { post_id, answer_id }: MarkTarget, reaction: unknown) =>
  rowsOf(store.postMarks).find(
    (mark) =>
      mark.user_id === user?.id &&
      mark.post_id === post_id &&
      mark.answer_id === answer_id &&
      mark.reaction === reaction,
  )

const lastingMarks = ['like', 'favorite'] as const

/**
 * Returns the numbers of likes and favourites of a post or an answer, and whether the reader's own are among them.
 */
export const reactionsOf = (call: OpenCall, target: MarkTarget, counts: Counts) =>
  lastingMarks.map((reaction) => ({
    reaction,
    side: 0,
    total: counts[`${reaction}_count`],
    mine: markOf(call, target, reaction) ? 1 : 0,
  }))

/** The votes for and against a manuscript. A side without votes is left out. */
export function votesOn(call: OpenCall, { id, judged }: PostRow) {
  const ownVote = markOf(call, { post_id: id, answer_id: 0 }, 'vote')
  return [1, -1].flatMap((side) =>
    judged?.votes[side]
      ? { reaction: 'vote', side, total: judged.votes[side], mine: ownVote?.side === side ? 1 : 0 }
      : [],
  )
}

const addMark = ({ store, user }: Call, target: MarkTarget, reaction: MarkRow['reaction'], side = 0) =>
  addRow<MarkRow>(store.postMarks, { ...target, reaction, side, user_id: user.id, created_at: timeText() })

/** Adds the reader's like or favourite if `enabled` is set, and removes it otherwise. */
export function react(call: Call, target: MarkTarget, counts: Counts) {
  const { enabled } = call.body
  const reaction = lastingMarks.find((name) => name === call.body.reaction)
  if (!reaction) throw new Refusal('不支持的互动')
  const mark = markOf(call, target, reaction)
  if (Boolean(mark) === Boolean(enabled)) return
  counts[`${reaction}_count`] += enabled ? 1 : -1
  if (mark) delete call.store.postMarks[mark.id]
  else addMark(call, target, reaction)
}

/** Votes for or against a manuscript. Returns false if the reader has voted before: the first vote stands. */
export function vote(call: Call, { id, judged }: PostRow) {
  const side = Number(call.body.side)
  if (!judged || Math.abs(side) !== 1) throw new Refusal('只能为稿件投票')
  const target = { post_id: id, answer_id: 0 }
  if (markOf(call, target, 'vote')) return false
  addMark(call, target, 'vote', side)
  judged.votes[side]++
  return true
}
