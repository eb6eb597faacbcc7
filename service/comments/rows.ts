/** A comment on a moment, world, story or character, or a reply to such a comment. */
export interface CommentRow {
  id: number
  /** What the comment is about, such as `moment:3`. */
  target: string
  /** The comment to which this is a reply; 0 if it is not a reply. */
  parent_id: number
  /** The author of the reply that this one answers; 0 if it answers the comment itself. */
  reply_to_user_id: number
  user_id: number
  content: string
  created_at: string
  like_count: number
}
