import { promiseTimeout } from '@vueuse/core'
import { reactive, ref } from 'vue'
import { api } from '@/api'
import type { ArticleComment } from '@/api/records/article'
import type { Id } from '@/api/records/reply'
import { isSameId, listOrEmpty, recordOrEmpty, rowsOrEmpty } from '@/api/replies'
import { applyLike } from '@/components/comments/reactions'
import { withPublicNames } from '@/components/comments/reply-quote'
import { oneAtATime } from '@/composables/one-at-a-time'
import { createToggleSender } from '@/composables/toggle-once'
import { usePagedList } from '@/composables/usePagedList'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import { onShow } from '@/platform/page-hooks'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { currentUserId } from './current-user'

const likeCooldownMs = 60_000
const withReadableNames = (row: ArticleComment) => ({ ...row, content: withPublicNames(row.content) })
const commentsIn = (data: unknown) =>
  rowsOrEmpty<ArticleComment>(data).map((row) => ({
    ...withReadableNames(row),
    replies: listOrEmpty<ArticleComment>(row.replies).map(withReadableNames),
  }))
const flattenReplies = (rows: ArticleComment[]) => rows.flatMap((row) => [row, ...(row.replies ?? [])])

interface ArticlePage {
  articleId: string
  changeCommentCount: (change: 1 | -1) => void
  scrollTo: (element: string) => void
}

/**
 * The comments on an article, and the sheet with all replies to one of them. If `wantedCommentId` is given, the page
 * scrolls to that comment.
 */
export function useComments({ articleId, changeCommentCount, scrollTo }: ArticlePage, wantedCommentId = '') {
  const comments = reactive(
    usePagedList(({ page }) => api.getComments(articleId, page), { readRows: commentsIn }),
  )
  const userId = ref(0)
  onShow(() => (userId.value = currentUserId()))

  /** The id of the comment to scroll to when the comments have loaded. Empty after that. */
  let commentIdToShow = wantedCommentId
  async function loadMore() {
    await comments.loadMore()
    if (!commentIdToShow || comments.error) return
    const isThere = comments.rows.some(({ id }) => isSameId(id, commentIdToShow))
    scrollTo(isThere ? `comment-${commentIdToShow}` : 'comment-section')
    commentIdToShow = ''
  }
  if (articleId) void loadMore()

  /** The comment whose replies are all listed in the sheet. */
  const threadComment = ref<ArticleComment | null>(null)
  const threadOpen = ref(false)
  const replies = reactive(
    usePagedList(({ page }) => api.getCommentReplies(threadComment.value!.id, page), {
      readRows: commentsIn,
    }),
  )
  function openAllReplies(comment: ArticleComment) {
    threadComment.value = comment
    threadOpen.value = true
    void replies.clearAndReload()
  }
  onAppEvent('loginSuccess', () => {
    void comments.refresh()
    if (threadOpen.value) void replies.refresh()
  })

  /**
   * Loads the list again after the user has posted something. The service may have changed the text, or may not show
   * it before it is reviewed.
   */
  async function reloadAfterPosting(isReply: boolean, isPublished: boolean) {
    if (isPublished) changeCommentCount(1)
    await promiseTimeout(300)
    const isInThread = isReply && threadOpen.value
    if (isInThread && isPublished && threadComment.value?.reply_total) threadComment.value.reply_total++
    const list = isInThread ? replies : comments
    // `refresh` keeps the scroll position: the user may have replied to a comment far down the list.
    await (isReply && !list.loading ? list.refresh() : list.reload())
    if (!isReply) scrollTo('comment-section')
  }

  const isOwn = ({ user_id }: ArticleComment) => Boolean(userId.value) && isSameId(user_id, userId.value)

  const unlikeTimes = new Map<Id, number>()

  /** Returns the comment as the service has it now, or undefined if it was deleted. */
  async function reloadComment({ id }: ArticleComment) {
    const isSame = (row: ArticleComment) => isSameId(row.id, id)
    const list = threadOpen.value && replies.rows.some(isSame) ? replies : comments
    const previousRows = list.rows
    await list.refresh()
    if (list.rows === previousRows) throw new Error('No word of the comment')
    return flattenReplies(list.rows).find(isSame)
  }

  // With `changesElsewhere`, the state of a like would be loaded again after the user has visited another page. Here
  // this is not necessary: no other page can change these likes. Only a login can, and then the comments are loaded
  // again anyway.
  const sendLike = createToggleSender({ changesElsewhere: false })
  const toggleLike = oneAtATime(async (comment: ArticleComment) => {
    const waitMs = (unlikeTimes.get(comment.id) ?? 0) + likeCooldownMs - Date.now()
    if (!comment.is_liked && waitMs > 0) {
      const title = `您刚刚取消了对这条评论的点赞，请等待 ${Math.ceil(waitMs / 1000)} 秒后再点赞`
      return showToast({ title, duration: 2000 })
    }
    const wasLiked = Boolean(comment.is_liked)
    const request = sendLike({
      id: comment.id,
      isOn: wasLiked,
      send: () => api.likeComment(comment.id),
      checkIsOn: async () => Boolean((await reloadComment(comment))?.is_liked),
    })
    const failedText = '操作失败'
    const reply = await reportOutcome(request, { refusalText: failedText, noReplyText: failedText })
    if (!reply) return
    applyLike(comment, recordOrEmpty(reply.data))
    const { is_liked, like_count } = comment
    // The lists `comments` and `replies` may have been loaded again while the request was running, and a reply can be
    // in both lists. So update the like in every copy of the comment.
    flattenReplies([...comments.rows, ...replies.rows])
      .filter(({ id }) => isSameId(id, comment.id))
      .forEach((row) => Object.assign(row, { is_liked, like_count }))
    if (wasLiked && !comment.is_liked) unlikeTimes.set(comment.id, Date.now())
  })

  async function deleteOwnComment(comment: ArticleComment) {
    if (!(await showConfirm('确定要删除这条评论吗？'))) return
    const isDeleted = () =>
      reloadComment(comment).then(
        (found) => !found || found.status === 0,
        () => false,
      )
    const texts = { refusalText: '删除失败', noReplyText: '删除失败' }
    const request = api.deleteMyComment(comment.id, articleId)
    if (!(await reportOutcome(request, { ...texts, checkDone: isDeleted, showMessage: showAlert }))) return
    removeFromLists(comment)
    changeCommentCount(-1)
    void showAlert('删除成功')
  }

  function removeFromLists({ id }: ArticleComment) {
    const isRemoved = (row: ArticleComment) => isSameId(row.id, id)
    const comment = comments.rows.find(isRemoved)
    if (comment) return comments.removeRow(comment)
    const parent = comments.rows.find((row) => row.replies?.some(isRemoved)) ?? threadComment.value
    if (parent) {
      parent.replies = parent.replies?.filter((row) => !isRemoved(row))
      parent.reply_total = Math.max(0, (parent.reply_total ?? 0) - 1)
      // The button that opens all replies is only shown below a visible reply. If the last visible reply was deleted,
      // but the comment has more, load the comments again to show another reply.
      if (parent.reply_total && !parent.replies?.length) void comments.refresh()
    }
    const reply = replies.rows.find(isRemoved)
    if (reply) replies.removeRow(reply)
  }

  return {
    comments,
    loadMore,
    threadComment,
    threadOpen,
    replies,
    openAllReplies,
    reloadAfterPosting,
    isOwn,
    toggleLike,
    deleteOwnComment,
  }
}

export type Comments = ReturnType<typeof useComments>
