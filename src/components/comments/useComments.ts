import { useMemoize } from '@vueuse/core'
import { reactive, ref, watch, type Ref } from 'vue'
import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { Comment } from '@/api/records/comment'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSameId, listOrEmpty, rowsOrEmpty } from '@/api/replies'
import { readListPage } from '@/composables/list-page'
import { oneAtATime } from '@/composables/one-at-a-time'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'
import { usePagedList } from '@/composables/usePagedList'
import { onShow } from '@/platform/page-hooks'
import { showConfirm } from '@/shell/dialogs'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'
import { readUser } from '@/shell/session'
import type { CommentOptions } from './comment-options'
import { withAddressee } from './comment-targets'
import { serviceReplyOrAlert, applyLike } from './reactions'
import type { CommentDraft } from './useCommentDraft'

/** What the comments are about, such as a moment (a character's post), and the API calls for these comments. */
export interface CommentSubject {
  id: Id
  /** The comment that the user has tapped in order to reply to it. The tap has opened the sheet with the comments. */
  answeredComment?: Comment
  getComments: (page: number) => Promise<ApiReply>
  getReplies: (comment: Id, page: number, limit: number) => Promise<ApiReply>
  add: (draft: CommentDraft) => Promise<ApiReply>
  like: (comment: Id, isLiked: boolean) => Promise<ApiReply>
  remove: (comment: Id) => Promise<ApiReply>
  report: (comment: Id, reason: string) => Promise<ApiReply>
  /** Changes the comment count on the page: `change` is negative after a deletion. */
  addToCount: (change: number) => void
}

const isSameComment = (one: Comment) => (other: Comment) => isSameId(one.id, other.id)

/** Whether a stored comment has the text of a draft. A stored reply may begin with the name of the answered user. */
const hasTextOf = (draft: CommentDraft, { content }: Comment) =>
  [draft.text, withAddressee(draft)].some((text) => isSameTrimmed(content, text))

export const isDeleted = ({ is_deleted, status }: Comment) => Boolean(is_deleted) || Number(status) === 3

export function replyCount({ replies, replies_count, reply_count }: Comment) {
  const count = Number(replies_count ?? reply_count)
  return count > 0 && Number.isFinite(count) ? count : (replies?.length ?? 0)
}

/** The comments on a subject and their replies, with functions to send, like, delete and report them. */
export function useComments(subject: Ref<CommentSubject | undefined>, options: CommentOptions) {
  const { failureTexts, foldsReplies, repliesPerPage } = options
  const comments = reactive(
    usePagedList<Comment>(({ page }) => subject.value!.getComments(page), {
      readRows: (data) => rowsOrEmpty<Comment>(data).map(keepLoadedReplies),
    }),
  )
  watch(subject, (newSubject) => newSubject && comments.clearAndReload(), { immediate: true })

  const rowOf = (comment: Comment): Comment | undefined => comments.rows.find(isSameComment(comment))
  const threadOf = (reply: Comment) =>
    comments.rows.find(({ replies }) => replies?.some(isSameComment(reply)))

  /**
   * The service sends only the first replies to each comment. If the user has already loaded more replies, this
   * function keeps them. With `foldsReplies` they are not kept, but loaded again when they are needed.
   */
  function keepLoadedReplies(comment: Comment): Comment {
    const firstReplies = listOrEmpty<Comment>(comment.replies)
    const loadedReplies = (!foldsReplies && rowOf(comment)?.replies) || []
    return { ...comment, replies: loadedReplies.length > firstReplies.length ? loadedReplies : firstReplies }
  }

  /** Loads the next replies to a comment. Rejects if the request fails. */
  async function loadCommentReplies(comment: Comment) {
    const loadedReplies = comment.replies ?? []
    const page = Math.floor(loadedReplies.length / repliesPerPage) + 1
    const { rows } = readListPage<Comment>(await subject.value!.getReplies(comment.id, page, repliesPerPage))
    const earlierReplies = page > 1 ? loadedReplies.filter((reply) => !rows.some(isSameComment(reply))) : []
    comment.replies = [...earlierReplies, ...rows]
    if (rows.length < repliesPerPage) comment.replies_count = comment.replies.length
  }

  /**
   * Loads the list again to show a new comment, since the service may have changed its text or hold it back for
   * review.
   */
  async function reloadWithNewComment({ thread }: CommentDraft) {
    if (!thread) return comments.reload()
    await comments.refresh()
    const row = !foldsReplies && rowOf(thread)
    if (row) await loadCommentReplies(row).catch(() => {})
  }

  const userId = ref('')
  onShow(() => (userId.value = String(readUser()?.id || '')))
  const isOwnComment = ({ is_owner, user_id, author_id }: Comment) =>
    Boolean(is_owner) || (userId.value !== '' && [user_id, author_id].map(String).includes(userId.value))

  /**
   * Returns the function that posts comments on a subject, such as a character's post. If the service's reply is
   * lost, the function loads the newest comments to find out whether the new comment was saved. If the new comment is
   * a reply, it loads the last replies in the same thread instead.
   */
  const senderFor = useMemoize(
    (commentSubject: CommentSubject) =>
      createOnceSender<CommentDraft, Comment>({
        send: commentSubject.add,
        existingRows: () =>
          comments.rows.length || comments.empty
            ? comments.rows.flatMap((row) => [row, ...(row.replies ?? [])])
            : null,
        async loadRows({ thread }) {
          const lastPage = thread && Math.floor(replyCount(rowOf(thread) ?? thread) / repliesPerPage) + 1
          const reply = await (lastPage
            ? commentSubject.getReplies(thread.id, lastPage, repliesPerPage)
            : commentSubject.getComments(1))
          return { code: 200, data: readListPage<Comment>(reply).rows }
        },
        isCreatedFrom: (row, draft) => isOwnComment(row) && hasTextOf(draft, row),
        confirmsCreation: options.isAccepted,
        retryKey: ({ answered, text }) => [answered?.id, text],
        ...pendingOnDevice(`unanswered_comment:${commentSubject.id}`),
      }),
    { getKey: ({ id }) => id },
  )
  const post = (draft: CommentDraft) => senderFor(subject.value!)(draft)
  /**
   * Looks for the comment that was sent from a stored draft. The app may have been closed before the service replied.
   */
  const findPosted = (draft: CommentDraft) => senderFor(subject.value!).findCreated(draft)

  const toggleLike = oneAtATime(async (comment: Comment) => {
    if (!hasLoginToken()) return void confirmLogin('点赞', { returnsToPage: true })
    const reply = await serviceReplyOrAlert(
      subject.value!.like(comment.id, !comment.is_liked),
      ...failureTexts.like,
    )
    if (reply) applyLike(comment, reply)
  })

  async function checkDeleted(comment: Comment) {
    const thread = threadOf(comment)
    const isThere = (row: Comment) => isSameComment(comment)(row) && !isDeleted(row)
    if (!thread) {
      await comments.refresh()
      return !comments.rows.some(isThere)
    }
    const page = Math.floor(thread.replies!.findIndex(isSameComment(comment)) / repliesPerPage) + 1
    const reply = await subject.value!.getReplies(thread.id, page, repliesPerPage)
    return !readListPage<Comment>(reply).rows.some(isThere)
  }

  /**
   * Deletes a comment. If the service's reply is lost, loads the list to find out whether the comment was deleted.
   */
  async function sendDeletion(comment: Comment): Promise<ApiReply> {
    const request = subject.value!.remove(comment.id)
    const mayBeGone = isOutcomeUnknown(await outcomeOf(request))
    return mayBeGone && (await checkDeleted(comment).catch(() => false)) ? { code: 200 } : request
  }

  /** Deletes a comment after asking the user. The comment count also decreases by the number of its replies. */
  const removeComment = oneAtATime(async (comment: Comment) => {
    const { addToCount } = subject.value!
    if (
      (await showConfirm(options.deletionQuestion)) &&
      (await serviceReplyOrAlert(sendDeletion(comment), ...failureTexts.remove))
    )
      addToCount(-removeFromList(comment))
  })

  /** Removes a comment from the list. Returns by how much the comment count decreases: its replies count as well. */
  function removeFromList(comment: Comment): number {
    const thread = threadOf(comment)
    if (thread) {
      const count = replyCount(thread) - 1
      thread.replies = thread.replies!.filter((reply) => !isSameComment(comment)(reply))
      thread.replies_count = count
      return 1
    }
    const row = rowOf(comment)
    const count = 1 + replyCount(comment)
    if (row && options.showsDeletedComments) {
      Object.assign(row, { is_deleted: true, content: '该评论已删除', replies: [], replies_count: 0 })
      comments.noteRowLeftList()
    } else if (row) comments.removeRow(row)
    return count
  }

  /** Resolves with true if the service has accepted the report. */
  async function report({ id }: Comment, reason: string) {
    if (options.needsReportReason && !reason) return false
    const reply = await serviceReplyOrAlert(subject.value!.report(id, reason), ...failureTexts.report)
    if (reply) options.showReportedMessage(reply)
    return Boolean(reply)
  }

  return {
    options,
    comments,
    loadCommentReplies,
    reloadWithNewComment,
    isOwnComment,
    post,
    findPosted,
    toggleLike,
    removeComment,
    report,
  }
}

export type CommentState = ReturnType<typeof useComments>
