import type { Id } from '@/api/records/reply'
import type { ListedPost } from '@/api/records/writing-community'

/**
 * The pictures of a post, and how they are arranged. If there is a `title`, it is shown instead of the post's own
 * title.
 */
export interface PostPresentation {
  template?: 'cover' | 'gallery' | 'journal'
  title?: string
  images?: string[]
  image_count?: number
}

/** A comment, or a reply to a comment. */
export interface PostComment {
  id: Id
  /** The id of the comment or answer that is replied to; 0 if there is none. */
  parent_id?: Id
  author?: string
  author_id?: Id
  author_avatar?: string
  body: string
  created_at?: string
}

/**
 * How many users have voted on a post, liked it or added it to their favourites. `mine`: whether the signed-in user
 * has.
 */
export interface PostReaction {
  reaction: 'vote' | 'favorite' | 'like'
  /** 1 is a vote for a manuscript, -1 a vote against it. Likes and favourites have 0. */
  side: number
  total: number
  mine?: number
}

export interface WritingPost extends ListedPost {
  layout?: PostPresentation
  manuscript_excerpt?: string
  /** An editor's opinion of the manuscript. The author can paste it into the form when submitting the manuscript. */
  editor_note?: string
  vote_count?: number
  my_vote_side?: 1 | -1
  /** `answer` if the row stands for an answer that the signed-in user has written. */
  activity_kind?: string

  /** The fields from here on are missing in lists. The service only sends them when the post is opened. */
  body?: string
  /** Whether the signed-in user has written the post. */
  owner?: boolean
  replies?: PostComment[]
  reactions?: PostReaction[]
}

export const titleOf = ({ layout, title }: WritingPost) => layout?.title || title || '无题'

/** Identifies a row of a list. The same post may appear in several rows, each with another answer or comment. */
export const postRowKey = ({ kind, id, answer_id, reply_id }: WritingPost) =>
  [kind, id, answer_id || 0, reply_id || 0].join(':')
