import { Refusal, required, type Call } from '../core/call.ts'
import { addRow } from '../core/rows.ts'
import { timeText } from '../core/times.ts'
import { checkAnswerable } from './help.ts'
import { checkRestriction } from './restrictions.ts'
import type { PostRow, ReplyRow } from './rows.ts'

export function textWithin(value: unknown, maxLength: number, name: string) {
  const text = required(value, `请填写${name}`).trim()
  if ([...text].length > maxLength) throw new Refusal(`${name}最多 ${maxLength} 字`)
  return text
}

/**
 * Returns the reply with this id, which has to belong to `post`. Returns undefined for the id 0, with which the app
 * refers to the post itself.
 */
export function findReply({ store }: Call, post: PostRow, id: unknown) {
  if (!Number(id)) return undefined
  const reply = store.postReplies[String(id)]
  if (reply?.post_id !== post.id) throw new Refusal('内容不存在或已删除', 404)
  return reply
}

export const addReply = (
  { store, user }: Call,
  post: PostRow,
  values: Partial<ReplyRow> & Pick<ReplyRow, 'body'>,
) =>
  addRow<ReplyRow>(store.postReplies, {
    post_id: post.id,
    answer_id: 0,
    parent_id: 0,
    user_id: user.id,
    created_at: timeText(),
    pictures: [],
    reply_count: 0,
    like_count: 0,
    favorite_count: 0,
    ...values,
  })

/** Adds a comment, or an answer to a request for help. Answers to topics are added by `createAnswer`. */
export function createReply(call: Call, post: PostRow) {
  const parent = findReply(call, post, call.body.parent_id)
  const isHelpAnswer = post.kind === 'help' && !parent
  checkRestriction(call, isHelpAnswer ? 'publish' : 'comment')
  if (isHelpAnswer) checkAnswerable(call, post)
  if (post.kind === 'discussion' && !parent) throw new Refusal('请选择要评论的回答')
  const body = textWithin(
    call.body.text,
    post.kind === 'discussion' ? 500 : 3000,
    isHelpAnswer ? '回答' : '评论',
  )
  const answer =
    post.kind === 'discussion' ? (call.store.postReplies[parent!.answer_id] ?? parent) : undefined
  addReply(call, post, { body, parent_id: parent?.id ?? 0, answer_id: answer?.id ?? 0 })
  if (answer) answer.reply_count++
  else if (!parent || post.kind === 'manuscript') post.reply_count++
}

export function report(call: Call, post: PostRow) {
  const { store, user, body } = call
  addRow(store.postReports, {
    user_id: user.id,
    post_id: post.id,
    reply_id: findReply(call, post, body.reply_id)?.id ?? 0,
    text: textWithin(body.text, 300, '原因'),
  })
}
