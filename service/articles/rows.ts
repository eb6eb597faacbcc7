export interface ArticleRow {
  id: number
  title: string
  content: string
  cover_image: string
  /** Its tags, between "#". */
  category: string
  /** The list that it stands in beside the one of all: a key such as "activity", or nothing. */
  section: string
  created_at: string
  publish_time: string
  creator_id: number
  creator_name: string
  creator_avatar: string
  comment_count: number
  view_count: number
  like_count: number
  is_top: 0 | 1
}

/** A comment on an article, or a reply to one. */
export interface ArticleCommentRow {
  id: number
  article_id: number
  /** 0: no reply. */
  parent_id: number
  user_id: number
  content: string
  created_at: string
  like_count: number
  is_pinned: 0 | 1
  /** 0: deleted, and its place is kept for the replies. */
  status: 0 | 1
}
