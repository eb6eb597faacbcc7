import type { Id } from './reply'

/** What a user says about a world, a story, a character or a moment; or a reply to it. */
export interface Comment {
  id: Id
  user_id?: Id
  author_id?: Id
  /** Of the reader. */
  is_owner?: boolean | number
  username?: string
  avatar?: string
  content: string
  created_at?: string | number
  like_count?: number
  is_liked?: boolean | number
  /** Whose reply it answers. */
  reply_to_username?: string
  /** The first few, until the rest is asked for. */
  replies?: Comment[]
  replies_count?: number
  reply_count?: number
  is_deleted?: boolean | number
  /** 3: deleted. */
  status?: number
}
