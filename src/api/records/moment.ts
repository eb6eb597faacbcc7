import type { Comment } from './comment'
import type { Id } from './reply'

/** What a character tells of its day. */
export interface Moment {
  id: Id
  /** The first filled one counts. */
  character_id?: Id
  target_id?: Id
  characterId?: Id
  character_name?: string
  character_avatar?: string
  character_portrait?: string
  content?: string
  image_url?: string
  thumb_url?: string
  /** In place of `image_url`, on the page of the character. */
  images?: string[]
  /** Where it was; the first filled one counts, and so with its link. */
  location_text?: string
  location?: string
  location_link?: string
  location_url?: string
  created_at?: string | number
  like_count?: number
  is_liked?: boolean | number
  comment_count?: number
  /** The first few, as the list brings them. */
  comments?: Comment[]
  /** Those that stand under the moment. */
  _comments: Comment[]
}
