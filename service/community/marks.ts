import { Refusal, type Call, type OpenCall } from '../core/call.ts'
import { addRow, rowsOf } from '../core/rows.ts'
import { timeText } from '../core/times.ts'
import type { MarkRow, PostRow } from './rows.ts'

type Marked = Pick<MarkRow, 'post_id' | 'answer_id'>
type Counts = Pick<PostRow, 'like_count' | 'favorite_count'>

const markOf = ({ store, user }: OpenCall, { post_id, answer_id }: Marked, reaction: unknown) =>
  rowsOf(store.postMarks).find(
    (mark) =>
      mark.user_id === user?.id &&
      mark.post_id === post_id &&
      mark.answer_id === answer_id &&
      mark.reaction === reaction,
  )

const lastingMarks = ['like', 'favorite'] as const

/** How many like and keep it, and whether the reader does. */
export const reactionsOf = (call: OpenCall, marked: Marked, counts: Counts) =>
  lastingMarks.map((reaction) => ({
    reaction,
    side: 0,
    total: counts[`${reaction}_count`],
    mine: markOf(call, marked, reaction) ? 1 : 0,
  }))

/** A side without a vote is not mentioned. */
export function votesOn(call: OpenCall, { id, judged }: PostRow) {
  const own = markOf(call, { post_id: id, answer_id: 0 }, 'vote')
  return [1, -1].flatMap((side) =>
    judged?.votes[side]
      ? { reaction: 'vote', side, total: judged.votes[side], mine: own?.side === side ? 1 : 0 }
      : [],
  )
}

const keep = ({ store, user }: Call, marked: Marked, reaction: MarkRow['reaction'], side = 0) =>
  addRow<MarkRow>(store.postMarks, { ...marked, reaction, side, user_id: user.id, created_at: timeText() })

/** Likes or keeps something, or no longer does. */
export function react(call: Call, marked: Marked, counts: Counts) {
  const { enabled } = call.body
  const reaction = lastingMarks.find((name) => name === call.body.reaction)
  if (!reaction) throw new Refusal('不支持的互动')
  const mark = markOf(call, marked, reaction)
  if (Boolean(mark) === Boolean(enabled)) return
  counts[`${reaction}_count`] += enabled ? 1 : -1
  if (mark) delete call.store.postMarks[mark.id]
  else keep(call, marked, reaction)
}

/** One vote for each reader and manuscript: tells whether this one counts. */
export function vote(call: Call, { id, judged }: PostRow) {
  const side = Number(call.body.side)
  if (!judged || Math.abs(side) !== 1) throw new Refusal('只能为稿件投票')
  const marked = { post_id: id, answer_id: 0 }
  if (markOf(call, marked, 'vote')) return false
  keep(call, marked, 'vote', side)
  judged.votes[side]++
  return true
}
