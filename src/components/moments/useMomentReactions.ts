import { api } from '@/api'
import type { Comment } from '@/api/records/comment'
import type { Moment } from '@/api/records/moment'
import { replyData } from '@/api/replies'
import { commentCallsFor } from '@/components/comments/comment-targets'
import { serviceReplyOrAlert, applyLike } from '@/components/comments/reactions'
import type { CommentSubject } from '@/components/comments/useComments'
import { readListPage } from '@/composables/list-page'
import { oneAtATime } from '@/composables/one-at-a-time'
import { createToggleSender } from '@/composables/toggle-once'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'

/** The likes and comments of moments, which are posts of AI characters. */
export function useMomentReactions(likeFailedText: string) {
  async function loadFirstComments(moment: Moment) {
    try {
      const reply = await api.getMomentComments({ moment_id: moment.id, page: 1, limit: 3 })
      moment._comments = readListPage<Comment>(reply).rows
    } catch {
      // Ignore the error. In a list, each moment (a post of an AI character) already came with some comments, and
      // these stay visible.
    }
  }

  const likeOnce = createToggleSender()
  async function checkIsLiked({ id }: Moment) {
    const reply = await api.getMomentById({ moment_id: id })
    const { moment } = replyData(reply)
    if (!moment) throw reply
    return Boolean(moment.is_liked)
  }

  const toggleLike = oneAtATime(async (moment: Moment) => {
    if (!hasLoginToken()) return void confirmLogin('点赞', { returnsToPage: true })
    const request = likeOnce({
      id: moment.id,
      isOn: Boolean(moment.is_liked),
      send: () => api.likeMoment({ moment_id: moment.id }),
      checkIsOn: () => checkIsLiked(moment),
    })
    const reply = await serviceReplyOrAlert(request, likeFailedText)
    if (reply) applyLike(moment, reply)
  })

  /**
   * Call this after comments on a moment were added or deleted. It also loads the comments below the moment again.
   */
  function updateComments(moment: Moment, change: number) {
    moment.comment_count = Math.max(0, Number(moment.comment_count ?? 0) + change)
    void loadFirstComments(moment)
  }

  const commentSubjectOf = (moment: Moment, answeredComment?: Comment): CommentSubject => ({
    ...commentCallsFor('moment', moment.id),
    answeredComment,
    addToCount: (change) => updateComments(moment, change),
  })

  return { loadFirstComments, toggleLike, updateComments, commentSubjectOf }
}
