import type { Id } from './reply'

/**
 * An entry in the user's message centre: news from the service, or something that another user has done, such as
 * liking a work.
 */
export interface Notification {
  id: Id
  /**
   * `like`, `favorite`, `comment`, `reply`, `follow`, `unfollow` or `system`. Later versions of the service can add
   * others.
   */
  type?: string
  target_type?: string
  /** The id of a post in the writing community, or of a comment if the notification is about an article. */
  target_id?: Id
  /** 1 if the user has read the notification, otherwise 0. The service can also send "1" and "0". */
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
    /** The user's own comment to which somebody has replied. */
    parent_content?: string
  }
}
