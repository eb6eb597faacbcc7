import type { Comment } from '@/api/records/comment'
import { publicName } from '@/shell/public-name'

export const nameOf = ({ username }: Comment) => publicName(username, '匿名用户')

/** Returns the name of the author. For a reply to another user, that user's name follows: 阿迟 回复 墨白. */
export const commentAuthor = (comment: Comment) =>
  comment.reply_to_username
    ? `${nameOf(comment)} 回复 ${publicName(comment.reply_to_username)}`
    : nameOf(comment)
