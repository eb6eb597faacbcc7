import { commentActions, commentsOn, latestComments } from '../../comments/comments.ts'
import { ok, withoutLogin, pageOf, Refusal, type Endpoint, type OpenCall } from '../../core/call.ts'
import { toggleMark } from '../../core/marks.ts'
import { rowsOf } from '../../core/rows.ts'
import type { MomentRow } from '../rows.ts'

const likeKey = ({ user }: OpenCall, { id }: MomentRow) => `${user?.id}:${id}`

function momentView(call: OpenCall, row: MomentRow) {
  const { name, portrait_thumb_url, portrait_url } = call.store.ocCharacters[row.character_id]
  return {
    ...row,
    character_name: name,
    character_avatar: portrait_thumb_url,
    character_portrait: portrait_url,
    is_liked: Boolean(call.store.likedMoments[likeKey(call, row)]),
    comment_count: commentsOn(call, `moment:${row.id}`).length,
  }
}

function momentOf({ store }: OpenCall, id: unknown) {
  const moment = store.moments[String(id)]
  if (!moment) throw new Refusal('动态不存在或已被删除', 404)
  return moment
}

const comments = commentActions('moment')

export const moments: Endpoint = {
  // Each request for page 1 starts the list at another post. The following pages continue from there.
  list_public_random: withoutLogin((call) => {
    const { store, query } = call
    const all = rowsOf(store.moments)
    if (Number(query.page) === 1) store.momentTurn++
    const start = ((store.momentTurn - 1) * 7) % (all.length || 1)
    const { list, ...page } = pageOf([...all.slice(start), ...all.slice(0, start)], query)
    const withFirstComment = list.map((row) => ({
      ...momentView(call, row),
      comments: latestComments(call, `moment:${row.id}`).slice(0, 1),
    }))
    return ok({ list: withFirstComment, ...page })
  }),

  list_by_character: withoutLogin((call) => {
    const own = rowsOf(call.store.moments)
      .filter(({ character_id }) => character_id === Number(call.query.character_id))
      .sort((one, other) => other.created_at.localeCompare(one.created_at))
    const { list, ...page } = pageOf(own, call.query)
    return ok({ list: list.map((row) => momentView(call, row)), ...page })
  }),

  get_by_id: withoutLogin((call) => {
    const moment = momentOf(call, call.query.moment_id)
    const character = call.store.ocCharacters[moment.character_id]
    const created_at = Date.parse(`${moment.created_at.replace(' ', 'T')}+08:00`) / 1000
    return ok({
      moment: { ...momentView(call, moment), created_at },
      character,
      current_user: call.user?.id ?? null,
    })
  }),

  like_moment: (call) => {
    const moment = momentOf(call, call.body.moment_id)
    const key = likeKey(call, moment)
    const isLiked = toggleMark(call.store.likedMoments, key)
    moment.like_count += isLiked ? 1 : -1
    return ok({ is_liked: isLiked, like_count: moment.like_count })
  },

  get_comments: comments.list,
  get_comment_replies: comments.replies,
  add_comment: comments.add,
  like_comment: comments.like,
  delete_my_comment: comments.remove,
  report_comment: comments.report,
}
