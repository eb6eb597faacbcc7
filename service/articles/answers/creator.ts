import {
  ok,
  withoutLogin,
  pageOf,
  Refusal,
  required,
  type Call,
  type Endpoint,
  type OpenCall,
} from '../../core/call.ts'
import { toggleMark } from '../../core/marks.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import { commentsOf, favoritesOf, likesOf } from '../activity.ts'
import type { ArticleCommentRow } from '../rows.ts'

const likeKey = ({ user }: OpenCall, { id }: ArticleCommentRow) => `${user?.id}:${id}`

function commentRecord(call: OpenCall, row: ArticleCommentRow) {
  const { username, avatar } = call.store.users[row.user_id]
  return {
    ...row,
    username,
    user_avatar: avatar,
    is_liked: Boolean(call.store.commentLikes[likeKey(call, row)]),
  }
}

const repliesTo = ({ store }: OpenCall, comment: number) =>
  rowsOf(store.articleComments).filter(({ parent_id, status }) => parent_id === comment && status)

function withReplies(call: OpenCall, comment: ArticleCommentRow) {
  const replies = repliesTo(call, comment.id)
  return {
    ...commentRecord(call, comment),
    replies: replies.slice(0, 2).map((reply) => commentRecord(call, reply)),
    reply_total: replies.length,
  }
}

const pinnedThenNewest = (one: ArticleCommentRow, other: ArticleCommentRow) =>
  other.is_pinned - one.is_pinned || other.created_at.localeCompare(one.created_at)

function commentOf({ store }: OpenCall, id: unknown) {
  const comment = store.articleComments[String(id)]
  if (!comment?.status) throw new Refusal('该评论已被删除', 404)
  return comment
}

function addComment({ store, user, body }: Call, article: unknown, parent: number) {
  const found = store.articles[String(article)]
  if (!found) throw new Refusal('文章不存在或未通过审核', 404)
  found.comment_count++
  return addRow<ArticleCommentRow>(store.articleComments, {
    article_id: found.id,
    parent_id: parent,
    user_id: user.id,
    content: required(body.content, '评论内容不能为空'),
    created_at: timeText(),
    like_count: 0,
    is_pinned: 0,
    status: 1,
  })
}

const report = withoutLogin(({ body }) => {
  required(body.reason, '请选择举报原因')
  return ok(undefined, '举报成功，我们会尽快处理')
})

export const creator: Endpoint = {
  get_comments: withoutLogin((call) => {
    const comments = rowsOf(call.store.articleComments)
      .filter((row) => !row.parent_id && String(row.article_id) === call.query.article_id)
      .sort(pinnedThenNewest)
    const { list, total } = pageOf(comments, call.query)
    return ok({ list: list.map((comment) => withReplies(call, comment)), total })
  }),

  get_comment_replies: withoutLogin((call) => {
    const { list, total } = pageOf(repliesTo(call, Number(call.query.comment_id)), call.query)
    return ok({ list: list.map((reply) => commentRecord(call, reply)), total })
  }),

  add_comment: (call) => {
    addComment(call, call.body.article_id, 0)
    return ok(undefined, '评论成功')
  },

  submit_reply: (call) => {
    const parent = commentOf(call, call.body.parent_id)
    const { status } = addComment(call, parent.article_id, parent.id)
    return ok({ status }, '回复成功')
  },

  // Guests get a refusal with the HTTP status 200, and the app shows its message. Without `withoutLogin`, the HTTP
  // status would be 401, and the app would open the login page instead.
  like_comment: withoutLogin((call) => {
    const { store, user, body } = call
    if (!user) throw new Refusal('请先登录', 401)
    const comment = commentOf(call, body.comment_id)
    const key = likeKey(call, comment)
    const isLiked = toggleMark(store.commentLikes, key)
    comment.like_count += isLiked ? 1 : -1
    return ok({ is_liked: isLiked, like_count: comment.like_count })
  }),

  delete_my_comment: (call) => {
    const { store, user, body } = call
    const comment = commentOf(call, body.comment_id)
    if (comment.user_id !== user.id) throw new Refusal('只能删除自己的评论', 403)
    if (repliesTo(call, comment.id).length) comment.status = 0
    else delete store.articleComments[comment.id]
    store.articles[comment.article_id].comment_count--
    return ok(undefined, '删除成功')
  },

  get_my_comments: (call) => ok(pageOf(commentsOf(call), call.query)),
  get_my_likes: (call) => ok(pageOf(likesOf(call), call.query)),
  get_my_favorites: (call) => ok(pageOf(favoritesOf(call), call.query)),

  report_article: report,
  report_comment: report,
}
