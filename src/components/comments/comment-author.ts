import type { Comment } from '@/api/records/comment'
import { publicName } from '@/shell/public-name'

export const nameOf = ({ username }: Comment) => publicName(username, '匿名用户')

/** Who says it, and to whom. */
export const commentAuthor = (comment: Comment) =>
  comment.reply_to_username
    ? `${nameOf(comment)} 回复 ${publicName(comment.reply_to_username)}`
    : nameOf(comment)
