import { promiseTimeout } from '@vueuse/core'
import { reactive, ref } from 'vue'
import { api } from '@/api'
import type { ArticleComment } from '@/api/records/article'
import type { Id } from '@/api/records/reply'
import { isSameId, listOrEmpty, recordOrEmpty, rowsOrEmpty } from '@/api/replies'
import { applyLike } from '@/components/comments/reactions'
import { withPublicNames } from '@/components/comments/reply-quote'
import { oneAtATime } from '@/composables/one-at-a-time'
import { toggleOnce } from '@/composables/toggle-once'
import { usePagedList } from '@/composables/usePagedList'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import { onShow } from '@/platform/page-hooks'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { currentUserId } from './current-user'

const likePause = 60_000
const readable = (row: ArticleComment) => ({ ...row, content: withPublicNames(row.content) })
const rows = (data: unknown) =>
  rowsOrEmpty<ArticleComment>(data).map((row) => ({
    ...readable(row),
    replies: listOrEmpty<ArticleComment>(row.replies).map(readable),
  }))
const withReplies = (rows: ArticleComment[]) => rows.flatMap((row) => [row, ...(row.replies ?? [])])

interface Page {
  articleId: string
  countComments: (change: 1 | -1) => void
  scrollTo: (element: string) => void
}

/** The comments on the article, and all replies to one of them in a sheet. */
export function useComments({ articleId, countComments, scrollTo }: Page, wantedComment = '') {
  const comments = reactive(usePagedList(({ page }) => api.getComments(articleId, page), { rows }))
  const userId = ref(0)
  onShow(() => (userId.value = currentUserId()))

  /** Somebody who comes for one comment is led to it, as soon as there are any. */
  let wanted = wantedComment
  async function loadMore() {
    await comments.loadMore()
    if (!wanted || comments.error) return
    const isThere = comments.rows.some(({ id }) => isSameId(id, wanted))
    scrollTo(isThere ? `comment-${wanted}` : 'comment-section')
    wanted = ''
  }
  if (articleId) void loadMore()

  const thread = ref<ArticleComment | null>(null)
  const threadOpen = ref(false)
  const replies = reactive(
    usePagedList(({ page }) => api.getCommentReplies(thread.value!.id, page), { rows }),
  )
  function openThread(comment: ArticleComment) {
    thread.value = comment
    threadOpen.value = true
    void replies.clearAndReload()
  }
  onAppEvent('loginSuccess', () => {
    void comments.refresh()
    if (threadOpen.value) void replies.refresh()
  })

  /** The service is asked again for what somebody has just written: it may have changed it, or still hold it back. */
  async function showPosted(isReply: boolean, isPublished: boolean) {
    if (isPublished) countComments(1)
    await promiseTimeout(300)
    const isInThread = isReply && threadOpen.value
    if (isInThread && isPublished && thread.value?.reply_total) thread.value.reply_total++
    const list = isInThread ? replies : comments
    // Whoever answers far down stays there.
    await (isReply && !list.loading ? list.refresh() : list.reload())
    if (!isReply) scrollTo('comment-section')
  }

  const isOwn = ({ user_id }: ArticleComment) => Boolean(userId.value) && isSameId(user_id, userId.value)

  const takenBack = new Map<Id, number>()

  /** As the service has it now; undefined once it is gone. */
  async function lookAgain({ id }: ArticleComment) {
    const isSame = (row: ArticleComment) => isSameId(row.id, id)
    const list = threadOpen.value && replies.rows.some(isSame) ? replies : comments
    const before = list.rows
    await list.refresh()
    if (list.rows === before) throw new Error('No word of the comment')
    return withReplies(list.rows).find(isSame)
  }

  // Asking for one heart loads all comments again; after a login they have come anew.
  const like = toggleOnce({ changesElsewhere: false })
  const toggleLike = oneAtATime(async (comment: ArticleComment) => {
    const wait = (takenBack.get(comment.id) ?? 0) + likePause - Date.now()
    if (!comment.is_liked && wait > 0) {
      const title = `您刚刚取消了对这条评论的点赞，请等待 ${Math.ceil(wait / 1000)} 秒后再点赞`
      return showToast({ title, duration: 2000 })
    }
    const wasLiked = Boolean(comment.is_liked)
    const request = like({
      id: comment.id,
      isOn: wasLiked,
      send: () => api.likeComment(comment.id),
      loadIsOn: async () => Boolean((await lookAgain(comment))?.is_liked),
    })
    const noReplyText = '操作失败'
    const reply = await reportOutcome(request, { refusalText: noReplyText, noReplyText })
    if (!reply) return
    applyLike(comment, recordOrEmpty(reply.data))
    const { is_liked, like_count } = comment
    // The list may have been read again meanwhile, and a reply stands among all replies as well as beneath its comment.
    withReplies([...comments.rows, ...replies.rows])
      .filter(({ id }) => isSameId(id, comment.id))
      .forEach((row) => Object.assign(row, { is_liked, like_count }))
    if (wasLiked && !comment.is_liked) takenBack.set(comment.id, Date.now())
  })

  async function remove(comment: ArticleComment) {
    if (!(await showConfirm('确定要删除这条评论吗？'))) return
    const isGone = () =>
      lookAgain(comment).then(
        (found) => !found || found.status === 0,
        () => false,
      )
    const words = { refusalText: '删除失败', noReplyText: '删除失败' }
    const request = api.deleteMyComment(comment.id, articleId)
    if (!(await reportOutcome(request, { ...words, checkDone: isGone, showMessage: showAlert }))) return
    takeOut(comment)
    countComments(-1)
    void showAlert('删除成功')
  }

  function takeOut({ id }: ArticleComment) {
    const isGone = (row: ArticleComment) => isSameId(row.id, id)
    const comment = comments.rows.find(isGone)
    if (comment) return comments.remove(comment)
    const parent = comments.rows.find((row) => row.replies?.some(isGone)) ?? thread.value
    if (parent) {
      parent.replies = parent.replies?.filter((row) => !isGone(row))
      parent.reply_total = Math.max(0, (parent.reply_total ?? 0) - 1)
      // The way to the others stands below those that are shown.
      if (parent.reply_total && !parent.replies?.length) void comments.refresh()
    }
    const reply = replies.rows.find(isGone)
    if (reply) replies.remove(reply)
  }

  return {
    comments,
    loadMore,
    thread,
    threadOpen,
    replies,
    openThread,
    showPosted,
    isOwn,
    toggleLike,
    remove,
  }
}

export type Comments = ReturnType<typeof useComments>
