import type { Id } from './reply'

/** A comment on a world, a story, a character or a moment (a post of a character), or a reply to such a comment. */
export interface Comment {
  id: Id
  user_id?: Id
  author_id?: Id
  /** Whether the signed-in user has written the comment. */
  is_owner?: boolean | number
  username?: string
  avatar?: string
  content: string
  created_at?: string | number
  like_count?: number
  is_liked?: boolean | number
  /**
   * The name of the user who is being answered, if this is a reply to another reply. It is shown beside the author's
   * name.
   */
  reply_to_username?: string
  /** The first few replies. The others are loaded when the user asks for them. */
  replies?: Comment[]
  replies_count?: number
  reply_count?: number
  is_deleted?: boolean | number
  /** 3 if the comment was deleted. Some replies set `is_deleted` instead. */
  status?: number
}
