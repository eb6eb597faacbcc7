import { reactive, ref, watch, type Ref } from 'vue'
import type { Comment } from '@/api/records/comment'
import type { ApiReply, Id } from '@/api/records/reply'
import { listIn } from '@/api/replies'
import { readListPage } from '@/composables/list-page'
import { usePagedList } from '@/composables/usePagedList'
import { onShow } from '@/platform/page-hooks'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'
import { readUser } from '@/shell/session'
import { agreed, takeLike } from './reactions'

/** What is talked about, and how the service hears of it. */
export interface CommentSubject {
  id: Id
  /** Whom the reader has come to answer. */
  answered?: Comment
  getComments: (page: number) => Promise<ApiReply>
  /** Fifty at once. */
  getReplies: (comment: Id, page: number) => Promise<ApiReply>
  add: (content: string, answered?: Comment) => Promise<ApiReply>
  like: (comment: Id, isLiked: boolean) => Promise<ApiReply>
  remove: (comment: Id) => Promise<ApiReply>
  report: (comment: Id, reason: string) => Promise<ApiReply>
  /** There are so many more now, or fewer. */
  count: (change: number) => void
}

const repliesAtOnce = 50
const isSame = (one: Comment) => (other: Comment) => String(one.id) === String(other.id)

/** The comments on a subject with their replies, and what a reader can do to each. */
export function useComments(subject: Ref<CommentSubject | undefined>) {
  const comments = reactive(
    usePagedList<Comment>(({ page }) => subject.value!.getComments(page), {
      rows: ({ list }) => listIn<Comment>(list).map(keepUnfolded),
    }),
  )
  watch(subject, () => comments.restart())

  const rowOf = (comment: Comment): Comment | undefined => comments.rows.find(isSame(comment))
  const threadOf = (reply: Comment) => comments.rows.find(({ replies }) => replies?.some(isSame(reply)))

  /** The list brings the first replies only. Whoever has read on keeps the rest. */
  function keepUnfolded(comment: Comment): Comment {
    const replies = rowOf(comment)?.replies ?? []
    return replies.length > (comment.replies?.length ?? 0) ? { ...comment, replies } : comment
  }

  /** Rejects when they cannot be loaded. */
  async function loadReplies(comment: Comment) {
    const held = comment.replies ?? []
    const page = Math.floor(held.length / repliesAtOnce) + 1
    const { rows } = readListPage<Comment>(await subject.value!.getReplies(comment.id, page))
    const kept = page > 1 ? held.filter((reply) => !rows.some(isSame(reply))) : []
    comment.replies = [...kept, ...rows]
    if (rows.length < repliesAtOnce) comment.replies_count = comment.replies.length
  }

  /** The service is asked again for what was written: it may have changed it, or still hold it back. */
  async function showSent(answered?: Comment) {
    if (!answered) return comments.reload()
    const thread = threadOf(answered) ?? answered
    await comments.refresh()
    const row = rowOf(thread)
    if (row) await loadReplies(row).catch(() => {})
  }

  const userId = ref('')
  onShow(() => (userId.value = String(readUser()?.id || '')))
  const isOwn = ({ is_owner, user_id, author_id }: Comment) =>
    Boolean(is_owner) || (userId.value !== '' && [user_id, author_id].map(String).includes(userId.value))

  async function toggleLike(comment: Comment) {
    if (!hasLoginToken()) return void confirmLogin('点赞')
    const said = await agreed(subject.value!.like(comment.id, !comment.is_liked), '操作失败')
    if (said) takeLike(comment, said)
  }

  async function remove(comment: Comment) {
    const { remove, count } = subject.value!
    if (!(await showConfirm('确定删除这条评论吗？'))) return
    if (!(await agreed(remove(comment.id), '删除失败'))) return
    const thread = threadOf(comment)
    if (thread) {
      thread.replies = thread.replies!.filter((reply) => !isSame(comment)(reply))
      thread.replies_count = Math.max(0, (thread.replies_count ?? 1) - 1)
      return count(-1)
    }
    const row = rowOf(comment) ?? comment
    comments.remove(row)
    count(-1 - (row.replies_count ?? row.replies?.length ?? 0))
  }

  async function report({ id }: Comment, reason: string) {
    const said = await agreed(subject.value!.report(id, reason), '举报失败')
    if (said) void showAlert(said.msg || '举报成功')
  }

  return { comments, loadReplies, showSent, isOwn, toggleLike, remove, report }
}

export type Talk = ReturnType<typeof useComments>
