import type { Id } from './reply'

/**
 * A comment, a like or a favourite of a user. It belongs to an article, a world, a story, a character or a moment (a
 * post of a character).
 */
export interface ActivityRecord {
  id?: Id
  /**
   * The kind of page that the record belongs to, such as `article`. The service sends it in this field or in one of
   * the next two. The first one that is not empty is used.
   */
  source_type?: string
  target_type?: string
  type?: string
  source_id?: Id
  username?: string
  comment_count?: number
}

export interface OwnComment extends ActivityRecord {
  article_id?: Id
  article_title?: string
  content?: string
  created_at?: string
  like_count?: number
}

export interface OwnLike extends ActivityRecord {
  /**
   * `comment` if the user has liked a comment on an article or a world, for example, and not the article or world
   * itself.
   */
  like_type?: string
  liked_at?: string
  title?: string
  article_title?: string
  content?: string
  view_count?: number
}

export interface OwnFavorite extends ActivityRecord {
  title?: string
  cover_image?: string
  cover?: string
}
