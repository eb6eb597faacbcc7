import { useMemoize } from '@vueuse/core'
import { reactive, ref, watch, type Ref } from 'vue'
import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { Comment } from '@/api/records/comment'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSameId, listOrEmpty, rowsOrEmpty } from '@/api/replies'
import { readListPage } from '@/composables/list-page'
import { oneAtATime } from '@/composables/one-at-a-time'
import { isSameTitle, sendOnce } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'
import { usePagedList } from '@/composables/usePagedList'
import { onShow } from '@/platform/page-hooks'
import { showConfirm } from '@/shell/dialogs'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'
import { readUser } from '@/shell/session'
import type { CommentOptions } from './comment-options'
import { replyOrAlert, applyLike } from './reactions'
import type { CommentDraft } from './useCommentDraft'

/** What is talked about, and how the service hears of it. */
export interface CommentSubject {
  id: Id
  /** Whom the reader has come to answer. */
  answered?: Comment
  getComments: (page: number) => Promise<ApiReply>
  getReplies: (comment: Id, page: number, limit: number) => Promise<ApiReply>
  add: (draft: CommentDraft) => Promise<ApiReply>
  like: (comment: Id, isLiked: boolean) => Promise<ApiReply>
  remove: (comment: Id) => Promise<ApiReply>
  report: (comment: Id, reason: string) => Promise<ApiReply>
  /** There are so many more now, or fewer. */
  addToCount: (change: number) => void
}

const isSame = (one: Comment) => (other: Comment) => isSameId(one.id, other.id)

/** A reply may have been sent behind the name of whom it answers. */
const isSaid = (content: string | undefined, text: string) =>
  isSameTitle(content, text) || Boolean(content?.trim().endsWith(`：${text}`))

export const isDeleted = ({ is_deleted, status }: Comment) => Boolean(is_deleted) || Number(status) === 3

export function replyCount({ replies, replies_count, reply_count }: Comment) {
  const count = Number(replies_count ?? reply_count)
  return count > 0 && Number.isFinite(count) ? count : (replies?.length ?? 0)
}

/** The comments on a subject with their replies, and what a reader can do to each. */
export function useComments(subject: Ref<CommentSubject | undefined>, manner: CommentOptions) {
  const { failures, foldsReplies, repliesPerPage } = manner
  const comments = reactive(
    usePagedList<Comment>(({ page }) => subject.value!.getComments(page), {
      rows: (data) => rowsOrEmpty<Comment>(data).map(keepUnfolded),
    }),
  )
  watch(subject, (now) => now && comments.clearAndReload(), { immediate: true })

  const rowOf = (comment: Comment): Comment | undefined => comments.rows.find(isSame(comment))
  const threadOf = (reply: Comment) => comments.rows.find(({ replies }) => replies?.some(isSame(reply)))

  /** The list brings the first replies only. Whoever has read on keeps the rest. */
  function keepUnfolded(comment: Comment): Comment {
    const first = listOrEmpty<Comment>(comment.replies)
    const held = (!foldsReplies && rowOf(comment)?.replies) || []
    return { ...comment, replies: held.length > first.length ? held : first }
  }

  /** Rejects when they cannot be loaded. */
  async function loadReplies(comment: Comment) {
    const held = comment.replies ?? []
    const page = Math.floor(held.length / repliesPerPage) + 1
    const { rows } = readListPage<Comment>(await subject.value!.getReplies(comment.id, page, repliesPerPage))
    const kept = page > 1 ? held.filter((reply) => !rows.some(isSame(reply))) : []
    comment.replies = [...kept, ...rows]
    if (rows.length < repliesPerPage) comment.replies_count = comment.replies.length
  }

  /** The service is asked again for what was written: it may have changed it, or still hold it back. */
  async function showSent({ thread }: CommentDraft) {
    if (!thread) return comments.reload()
    await comments.refresh()
    const row = !foldsReplies && rowOf(thread)
    if (row) await loadReplies(row).catch(() => {})
  }

  const userId = ref('')
  onShow(() => (userId.value = String(readUser()?.id || '')))
  const isOwn = ({ is_owner, user_id, author_id }: Comment) =>
    Boolean(is_owner) || (userId.value !== '' && [user_id, author_id].map(String).includes(userId.value))

  /** One whose answer was lost is looked for among the newest comments, or at the end of the replies. */
  const senderTo = useMemoize(
    (to: CommentSubject) =>
      sendOnce<CommentDraft, Comment>({
        send: to.add,
        existingRows: () =>
          comments.rows.length || comments.empty
            ? comments.rows.flatMap((row) => [row, ...(row.replies ?? [])])
            : null,
        async loadRows({ thread }) {
          const end = thread && Math.floor(replyCount(rowOf(thread) ?? thread) / repliesPerPage) + 1
          const reply = await (end ? to.getReplies(thread.id, end, repliesPerPage) : to.getComments(1))
          return { code: 200, data: readListPage<Comment>(reply).rows }
        },
        isCreatedFrom: (row, { text }) => isOwn(row) && isSaid(row.content, text),
        confirmsCreation: manner.isAccepted,
        compareBy: ({ answered, text }) => [answered?.id, text],
        ...pendingOnDevice(`unanswered_comment:${to.id}`),
      }),
    { getKey: ({ id }) => id },
  )
  const post = (draft: CommentDraft) => senderTo(subject.value!)(draft)
  /** For one that was sent when the app closed. */
  const findPosted = (draft: CommentDraft) => senderTo(subject.value!).findCreated(draft)

  const toggleLike = oneAtATime(async (comment: Comment) => {
    if (!hasLoginToken()) return void confirmLogin('点赞', { returns: true })
    const said = await replyOrAlert(subject.value!.like(comment.id, !comment.is_liked), ...failures.like)
    if (said) applyLike(comment, said)
  })

  async function isGone(comment: Comment) {
    const thread = threadOf(comment)
    const isThere = (row: Comment) => isSame(comment)(row) && !isDeleted(row)
    if (!thread) {
      await comments.refresh()
      return !comments.rows.some(isThere)
    }
    const page = Math.floor(thread.replies!.findIndex(isSame(comment)) / repliesPerPage) + 1
    const reply = await subject.value!.getReplies(thread.id, page, repliesPerPage)
    return !readListPage<Comment>(reply).rows.some(isThere)
  }

  /** Without a clear answer the comment may be gone all the same. */
  async function sendDeletion(comment: Comment): Promise<ApiReply> {
    const sent = subject.value!.remove(comment.id)
    const mayBeGone = isOutcomeUnknown(await outcomeOf(sent))
    return mayBeGone && (await isGone(comment).catch(() => false)) ? { code: 200 } : sent
  }

  /** Its replies are taken off the count with it. */
  const remove = oneAtATime(async (comment: Comment) => {
    const { addToCount } = subject.value!
    if (
      (await showConfirm(manner.deletionQuestion)) &&
      (await replyOrAlert(sendDeletion(comment), ...failures.remove))
    )
      addToCount(-takeOut(comment))
  })

  /** Returns how many comments are gone. */
  function takeOut(comment: Comment): number {
    const thread = threadOf(comment)
    if (thread) {
      const count = replyCount(thread) - 1
      thread.replies = thread.replies!.filter((reply) => !isSame(comment)(reply))
      thread.replies_count = count
      return 1
    }
    const row = rowOf(comment)
    const count = 1 + replyCount(comment)
    if (row && manner.keepsDeleted) {
      Object.assign(row, { is_deleted: true, content: '该评论已删除', replies: [], replies_count: 0 })
      comments.noteUnlistedRow()
    } else if (row) comments.remove(row)
    return count
  }

  /** True when the service has taken it. */
  async function report({ id }: Comment, reason: string) {
    if (manner.needsReason && !reason) return false
    const said = await replyOrAlert(subject.value!.report(id, reason), ...failures.report)
    if (said) manner.showReportedMessage(said)
    return Boolean(said)
  }

  return { manner, comments, loadReplies, showSent, isOwn, post, findPosted, toggleLike, remove, report }
}

export type Talk = ReturnType<typeof useComments>
