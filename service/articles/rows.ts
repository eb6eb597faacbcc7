export interface ArticleRow {
  id: number
  title: string
  content: string
  cover_image: string
  /** Tags, separated by `#`. */
  category: string
  /**
   * The section of the app in which the article appears, such as `activity`. Empty if it appears only in the list of
   * all articles.
   */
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

export interface ArticleCommentRow {
  id: number
  article_id: number
  /** The comment that this row replies to, or 0 if the row is a comment on the article itself. */
  parent_id: number
  user_id: number
  content: string
  created_at: string
  like_count: number
  is_pinned: 0 | 1
  /** 0 means deleted. The row is kept as long as there are replies to the comment. */
  status: 0 | 1
}
