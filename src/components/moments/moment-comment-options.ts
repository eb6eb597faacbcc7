import { isRefused } from '@/api/replies'
import { defaultCommentOptions, type CommentOptions } from '@/components/comments/comment-options'

/** The options for comments on moments, which are posts of AI characters. Some pages override a few of them. */
export const momentCommentOptions: CommentOptions = {
  ...defaultCommentOptions,
  emptyText: '暂无评论，快来抢沙发',
  moreText: '加载更多评论',
  placeholder: '写评论...',
  replyPlaceholder: (name) => `回复 ${name}：`,
  isAccepted: (reply) => !isRefused(reply),
}
