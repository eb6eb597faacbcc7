import { isRefused } from '@/api/replies'
import { defaultCommentOptions, type CommentOptions } from '@/components/comments/comment-options'

/** The comment options that all pages with moments start from. */
export const momentCommentOptions: CommentOptions = {
  ...defaultCommentOptions,
  whenEmpty: '暂无评论，快来抢沙发',
  moreText: '加载更多评论',
  placeholder: '写评论...',
  replyPlaceholder: (name) => `回复 ${name}：`,
  isAccepted: (reply) => !isRefused(reply),
}
