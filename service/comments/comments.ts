import { ok, withoutLogin, pageOf, Refusal, required, type Call, type OpenCall } from '../core/call.ts'
import { addRow, rowsOf } from '../core/rows.ts'
import { timeText } from '../core/times.ts'
import type { CommentRow } from './rows.ts'

export const commentsOn = ({ store }: OpenCall, target: string) =>
  rowsOf(store.comments).filter((row) => row.target === target)

const repliesTo = ({ store }: OpenCall, comment: number) =>
  rowsOf(store.comments).filter(({ parent_id }) => parent_id === comment)

const likeKey = ({ user }: OpenCall, { id }: CommentRow) => `${user?.id}:${id}`

function commentView(call: OpenCall, row: CommentRow) {
  const { store, user } = call
  const { username, avatar } = store.users[row.user_id]
  const repliedUser = store.users[row.reply_to_user_id]
  return {
    ...row,
    username,
    avatar,
    is_owner: row.user_id === user?.id,
    is_liked: Boolean(store.likedComments[likeKey(call, row)]),
    reply_to_username: repliedUser?.username ?? '',
  }
}

function withReplies(call: OpenCall, row: CommentRow) {
  const replies = repliesTo(call, row.id)
  return {
    ...commentView(call, row),
    replies: replies.slice(0, 2).map((reply) => commentView(call, reply)),
    replies_count: replies.length,
  }
}

function commentOf({ store }: OpenCall, id: unknown) {
  const comment = store.comments[String(id)]
  if (!comment) throw new Refusal('评论不存在或已被删除', 404)
  return comment
}

/**
 * Returns the comments on one thing, the newest first, each with its first two replies. `target` names the thing,
 * such as `story:3`.
 */
export const latestComments = (call: OpenCall, target: string) =>
  commentsOn(call, target)
    .filter(({ parent_id }) => !parent_id)
    .sort((one, other) => other.created_at.localeCompare(one.created_at))
    .map((row) => withReplies(call, row))

/**
 * Returns the actions for comments on one kind of thing, such as `story`. Requests name the thing in a field such as
 * `story_id`.
 */
export const commentActions = (kind: string) => ({
  list: withoutLogin((call) =>
    ok(pageOf(latestComments(call, `${kind}:${call.query[`${kind}_id`]}`), call.query)),
  ),

  replies: withoutLogin((call) => {
    const { list, ...page } = pageOf(repliesTo(call, Number(call.query.comment_id)), call.query)
    return ok({ list: list.map((row) => commentView(call, row)), ...page })
  }),

  add: (call: Call) => {
    const { store, user, body } = call
    const repliedComment = body.parent_id ? commentOf(call, body.parent_id) : null
    const { id } = addRow<CommentRow>(store.comments, {
      target: `${kind}:${body[`${kind}_id`]}`,
      parent_id: repliedComment ? repliedComment.parent_id || repliedComment.id : 0,
      reply_to_user_id: repliedComment?.parent_id ? repliedComment.user_id : 0,
      user_id: user.id,
      content: required(body.content, '评论内容不能为空'),
      created_at: timeText(),
      like_count: 0,
    })
    return ok({ id, status: 1 }, '评论成功')
  },

  like: (call: Call) => {
    const comment = commentOf(call, call.body.comment_id)
    const key = likeKey(call, comment)
    const isLiked = Number(call.body.is_like) === 1
    if (isLiked !== Boolean(call.store.likedComments[key])) comment.like_count += isLiked ? 1 : -1
    call.store.likedComments[key] = isLiked
    return ok({ is_liked: isLiked, like_count: comment.like_count })
  },

  remove: (call: Call) => {
    const comment = commentOf(call, call.body.comment_id)
    if (comment.user_id !== call.user.id) throw new Refusal('只能删除自己的评论', 403)
    for (const { id } of [comment, ...repliesTo(call, comment.id)]) delete call.store.comments[id]
    return ok(undefined, '删除成功')
  },

  report: (call: Call) => {
    commentOf(call, call.body.comment_id)
    required(call.body.reason, '请填写举报原因')
    return ok(undefined, '举报成功，我们会尽快处理')
  },
})

export function namedCommentActions(kind: string) {
  const actions = commentActions(kind)
  return {
    [`get_${kind}_comments`]: actions.list,
    [`get_${kind}_comment_replies`]: actions.replies,
    [`add_${kind}_comment`]: actions.add,
    [`like_${kind}_comment`]: actions.like,
    [`delete_my_${kind}_comment`]: actions.remove,
    [`report_${kind}_comment`]: actions.report,
  }
}
