import type { Id } from './reply'

export interface Article {
  id: Id
  title: string
  cover_image?: string
  image?: string
  /** The text of the article as HTML. */
  content?: string
  publish_time?: string
  created_at?: string
  comment_count?: number
  /** Set if the article is pinned. Some replies name this field `_is_top`. */
  is_top?: number | boolean
  _is_top?: number | boolean
  /** The tags of the article in one text, with a "#" between them. There can be another "#" at the beginning. */
  category?: string
  creator_id?: Id
  creator_name?: string
  creator_avatar?: string
}

/** An image that opens a web page or an article when the user taps it. */
export interface Banner {
  id: Id
  image: string
  title?: string
  external_url?: string
  article_id?: Id
}

/** The latest announcement of the service. Its text is in the article with the id `article_id`. */
export interface Notice {
  title?: string
  cover_image?: string
  article_id?: Id
}

/** A comment on an article, or a reply to such a comment. */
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
  /** 0 if the comment was deleted. It is then shown as 该评论已被删除, unless it is a reply. */
  status?: number
  /** The first few replies to this comment. `reply_total` is the number of all replies. */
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
  /** The comment under which the new reply appears. */
  parent_id: Id
  content: string
  /** The reply that is being answered, or null if the user answers the comment itself. */
  reply_to_id: Id | null
}
