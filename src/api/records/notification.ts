import type { Id } from './reply'

/** Something that somebody did to what belongs to the user, or that the service has to say. */
export interface Notification {
  id: Id
  /** like, favorite, comment, reply, follow, unfollow, system, or something newer. */
  type?: string
  target_type?: string
  /** Of an article, the comment on it. */
  target_id?: Id
  /** Also "0" and "1". */
  is_read?: number | string
  sender_name?: string
  sender_avatar?: string
  title?: string
  content?: string
  created_at?: string | number
  extra_data?: {
    article_id?: Id
    answer_id?: Id
    reply_id?: Id
    /** The comment of the user's own that was answered. */
    parent_content?: string
  }
}
