import type { Comment } from '@/api/records/comment'

/** Who says it, and to whom. */
export const commentAuthor = ({ username = '', reply_to_username }: Comment) =>
  reply_to_username ? `${username} 回复 ${reply_to_username}` : username
