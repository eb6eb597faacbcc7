/** A comment on what others share, or a reply to one. */
export interface CommentRow {
  id: number
  /** Such as `moment:3`. */
  target: string
  /** 0: no reply. */
  parent_id: number
  /** Whose reply it answers; 0 for an answer to the comment itself. */
  reply_to_user_id: number
  user_id: number
  content: string
  created_at: string
  like_count: number
}
