import type { Id } from './reply'

/** Something that a user has done to an article, a world, a story, a character or a moment. */
export interface ActivityRecord {
  id?: Id
  /** What it was done to; the first filled one counts. */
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
  /** "comment" for a comment that is liked. */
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
