/** A comment on a world, a story, a character or a character's post, or a reply to such a comment. */
export interface CommentRow {
  id: number
  /** The type and id of the commented content. For example, `moment:3` is the character's post with the id 3. */
  target: string
  /** The comment to which this is a reply; 0 if it is not a reply. */
  parent_id: number
  /** If this reply responds to another reply, the author of that reply; otherwise 0. */
  reply_to_user_id: number
  user_id: number
  content: string
  created_at: string
  like_count: number
}
