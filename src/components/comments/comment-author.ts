import type { Comment } from '@/api/records/comment'
import { displayUserName } from '@/shell/username-gate'

export const nameOf = ({ username }: Comment) => displayUserName(username, '匿名用户')

/** Who says it, and to whom. */
export const commentAuthor = (comment: Comment) =>
  comment.reply_to_username
    ? `${nameOf(comment)} 回复 ${displayUserName(comment.reply_to_username)}`
    : nameOf(comment)
