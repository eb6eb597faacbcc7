import type { Comment } from '@/api/records/comment'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess } from '@/api/replies'
import { resolveAssetUrl } from '@/shell/asset-url'
import { showAlert } from '@/shell/dialogs'
import { formatRelativeTime, type TimeValue } from '@/shell/formatters'
import { commentAuthor } from './comment-author'

/** What is told where the service gives no reason. */
type Failure = [whenFailed: string, whenRefused?: string]

/** What differs between the places where comments are read and written. */
export interface CommentOptions {
  whenEmpty: string
  moreText?: string
  placeholder: string
  /** The placeholder of a reply to somebody. */
  replyPlaceholder: (name: string) => string
  /** What stands above a reply while it is written. */
  replyHeading: (comment: Comment) => string
  cancelReplyText: string
  /** Longer texts than a line can be written, up to so many characters. */
  maxLength?: number

  pictureUrl: (path: unknown) => string
  timeText: (time: TimeValue) => string
  /** The next page is loaded so many pixels before the end. Without them its reader asks for it. */
  loadAheadPx?: number
  /** Replies show when their reader asks for them. Elsewhere the first few always do. */
  foldsReplies?: boolean
  repliesPerPage: number

  deletionQuestion: string
  /** Of a deleted comment its place stays. */
  keepsDeleted?: boolean
  failures: Record<'add' | 'like' | 'remove' | 'report', Failure>
  /** Whether the service has taken a comment; usually only a clear yes says so. */
  isAccepted: (reply: ApiReply) => boolean
  /** What a writer reads when the service has taken a comment. */
  showSentMessage?: (said: Record<string, any>) => Promise<unknown> | void
  reportDialog?: { title?: string; placeholder?: string; defaultReason?: string; maxLength?: number }
  /** A report without a reason is none. */
  needsReason?: boolean
  showReportedMessage: (said: Record<string, any>) => void
}

export const defaultCommentOptions = {
  replyHeading: (comment) => `${commentAuthor(comment)}：${comment.content ?? ''}`,
  cancelReplyText: '取消回复',
  pictureUrl: resolveAssetUrl,
  timeText: formatRelativeTime,
  repliesPerPage: 50,
  deletionQuestion: '确定删除这条评论吗？',
  failures: {
    add: ['评论失败'],
    like: ['操作失败'],
    remove: ['删除失败'],
    report: ['举报失败'],
  },
  isAccepted: isSuccess,
  showReportedMessage: ({ msg }) => void showAlert(msg || '举报成功'),
} satisfies Partial<CommentOptions>
