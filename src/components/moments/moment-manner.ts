import { isRefused } from '@/api/replies'
import { usualManner, type CommentManner } from '@/components/comments/comment-manner'

/** How moments are talked about. */
export const momentManner: CommentManner = {
  ...usualManner,
  whenEmpty: '暂无评论，快来抢沙发',
  moreText: '加载更多评论',
  placeholder: '写评论...',
  answering: (name) => `回复 ${name}：`,
  hasTaken: (reply) => !isRefused(reply),
}
