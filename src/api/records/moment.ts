import type { Comment } from './comment'
import type { Id } from './reply'

/** A short post in which a character tells about its day. */
export interface Moment {
  id: Id
  /**
   * The id of the character. The service sends it in this field or in one of the next two. The first one that is not
   * empty is used.
   */
  character_id?: Id
  target_id?: Id
  characterId?: Id
  character_name?: string
  character_avatar?: string
  character_portrait?: string
  content?: string
  image_url?: string
  thumb_url?: string
  /**
   * The image of the post, if the post was loaded for the page of the character who has written it. Only the first
   * entry is used. In all other replies, the image is in `image_url`.
   */
  images?: string[]
  /**
   * The name of the place where the post was written. If it is empty, `location` is used. The link to the place is in
   * `location_link` or `location_url`.
   */
  location_text?: string
  location?: string
  location_link?: string
  location_url?: string
  created_at?: string | number
  like_count?: number
  is_liked?: boolean | number
  comment_count?: number
  /** The first few comments, which are sent together with the list of posts. */
  comments?: Comment[]
  /** The comments that are shown below the post. This field is set by the app, not by the service. */
  _comments: Comment[]
}
