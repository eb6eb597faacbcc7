import type { Comment } from '@/api/records/comment'

export const nameOf = ({ username }: Comment) => username || '匿名用户'

/** Who says it, and to whom. */
export const commentAuthor = (comment: Comment) =>
  comment.reply_to_username ? `${nameOf(comment)} 回复 ${comment.reply_to_username}` : nameOf(comment)
