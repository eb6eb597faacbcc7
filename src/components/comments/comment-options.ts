import type { Comment } from '@/api/records/comment'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess } from '@/api/replies'
import { resolveAssetUrl } from '@/shell/asset-url'
import { showAlert } from '@/shell/dialogs'
import { formatRelativeTime, type TimeValue } from '@/shell/formatters'
import { commentAuthor } from './comment-author'

/**
 * Error texts for a request that failed and for one that the service refused. They are shown if the service gives no
 * reason.
 */
type FailureTexts = [failedText: string, refusedText?: string]

/** The texts and rules that differ between the pages with comments. */
export interface CommentOptions {
  emptyText: string
  moreText?: string
  placeholder: string
  replyPlaceholder: (name: string) => string
  /** The text above the input field while the user replies to `comment`. */
  replyHeading: (comment: Comment) => string
  cancelReplyText: string
  /** The maximum length of a comment. If it is set, the input field has several lines instead of one. */
  maxLength?: number

  avatarUrl: (path: unknown) => string
  timeText: (time: TimeValue) => string
  /**
   * The next page loads when the end of the list is this many pixels away. If undefined, the user has to tap a
   * button.
   */
  loadAheadPx?: number
  /** Hides the replies to a comment until the user taps 展开回复. Otherwise the first few are always visible. */
  foldsReplies?: boolean
  repliesPerPage: number

  deletionQuestion: string
  /** A deleted comment stays in the list, with the text 该评论已删除. */
  showsDeletedComments?: boolean
  failureTexts: Record<'add' | 'like' | 'remove' | 'report', FailureTexts>
  /** Whether the service's reply confirms that a new comment was saved. */
  isAccepted: (reply: ApiReply) => boolean
  /** Tells the user that a comment was sent. `reply` contains the fields of the service's reply. */
  showSentMessage?: (reply: Record<string, any>) => Promise<unknown> | void
  reportDialog?: { title?: string; placeholder?: string; defaultReason?: string; maxLength?: number }
  /** Reports without a reason are not sent. */
  needsReportReason?: boolean
  showReportedMessage: (reply: Record<string, any>) => void
}

export const defaultCommentOptions = {
  replyHeading: (comment) => `${commentAuthor(comment)}：${comment.content ?? ''}`,
  cancelReplyText: '取消回复',
  avatarUrl: resolveAssetUrl,
  timeText: formatRelativeTime,
  repliesPerPage: 50,
  deletionQuestion: '确定删除这条评论吗？',
  failureTexts: {
    add: ['评论失败'],
    like: ['操作失败'],
    remove: ['删除失败'],
    report: ['举报失败'],
  },
  isAccepted: isSuccess,
  showReportedMessage: ({ msg }) => void showAlert(msg || '举报成功'),
} satisfies Partial<CommentOptions>
