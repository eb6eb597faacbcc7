import type { Id } from './reply'

export interface Article {
  id: Id
  title: string
  cover_image?: string
  image?: string
  /** HTML. */
  content?: string
  publish_time?: string
  created_at?: string
  comment_count?: number
  /** Pinned. */
  is_top?: number | boolean
  _is_top?: number | boolean
  /** Its tags, with a "#" before or between them. */
  category?: string
  creator_id?: Id
  creator_name?: string
  creator_avatar?: string
}

/** A picture that leads somewhere: to an address, or to an article. */
export interface Banner {
  id: Id
  image: string
  title?: string
  external_url?: string
  article_id?: Id
}

/** What the service has to say, in an article. */
export interface Notice {
  title?: string
  cover_image?: string
  article_id?: Id
}

/** A comment on an article, or a reply to one. */
export interface ArticleComment {
  id: Id
  user_id?: Id
  username?: string
  user_name?: string
  user_avatar?: string
  content: string
  created_at?: string
  like_count?: number
  is_liked?: boolean | number
  is_pinned?: boolean | number
  /** 0: deleted. */
  status?: number
  /** The first few. */
  replies?: ArticleComment[]
  reply_total?: number
}

export interface NewArticleComment {
  article_id: Id
  content: string
  user_id: Id
  username?: string
}

export interface NewArticleReply {
  /** The comment. */
  parent_id: Id
  content: string
  /** Another reply to it that is answered. */
  reply_to_id: Id | null
}
