import { reactive, watch } from 'vue'
import { api } from '@/api'
import type { Comment } from '@/api/records/comment'
import type { Moment } from '@/api/records/moment'
import { listIn, recordIn } from '@/api/replies'
import { commentsOn } from '@/components/comments/comment-families'
import { agreed, takeLike } from '@/components/comments/reactions'
import type { CommentSubject } from '@/components/comments/useComments'
import { readListPage } from '@/composables/list-page'
import { toggleOnce } from '@/composables/toggle-once'
import { usePagedList } from '@/composables/usePagedList'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'

/** What characters have told, each with its first comments. */
export function useMoments() {
  const moments = reactive(
    usePagedList<Moment>(({ page }) => api.listPublicMoments({ page, limit: 20 }), {
      rows: ({ list }) => listIn(list).map((moment) => ({ ...moment, _comments: listIn(moment.comments) })),
    }),
  )
  watch(
    () => moments.rows,
    (rows, before) => rows.filter((moment) => !before.includes(moment)).forEach(loadPreview),
  )

  async function loadPreview(moment: Moment) {
    try {
      const reply = await api.getMomentComments({ moment_id: moment.id, page: 1, limit: 3 })
      moment._comments = readListPage<Comment>(reply).rows
    } catch {
      // Those that came with the moment stay.
    }
  }

  const like = toggleOnce()
  async function isLiked({ id }: Moment) {
    const reply = await api.getMomentById({ moment_id: id })
    const { moment } = recordIn(reply?.data ?? reply)
    if (!moment) throw reply
    return Boolean(moment.is_liked)
  }

  async function toggleLike(moment: Moment) {
    if (!hasLoginToken()) return void confirmLogin('点赞')
    const request = like({
      id: moment.id,
      isOn: Boolean(moment.is_liked),
      send: () => api.likeMoment({ moment_id: moment.id }),
      ask: () => isLiked(moment),
    })
    const said = await agreed(request, '操作失败')
    if (said) takeLike(moment, said)
  }

  const commentsOf = (moment: Moment, answered?: Comment): CommentSubject => ({
    ...commentsOn('moment', moment.id),
    answered,
    count(change) {
      moment.comment_count = Math.max(0, Number(moment.comment_count ?? 0) + change)
      void loadPreview(moment)
    },
  })

  return { moments, toggleLike, commentsOf }
}
