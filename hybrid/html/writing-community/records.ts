import type { Id } from '@/api/records/reply'
import type { WritingPost as ListedPost } from '@/api/records/writing-community'

/** The pictures of a post, and how they are laid out. */
export interface PostLayout {
  template?: 'cover' | 'gallery' | 'journal'
  title?: string
  images?: string[]
  image_count?: number
}

/** A comment, or one on it. */
export interface WritingReply {
  id: Id
  /** 0 for one that answers no other. */
  parent_id?: Id
  author?: string
  author_id?: Id
  author_avatar?: string
  body: string
  created_at?: string
}

/** What readers think of a post: how many, and whether this one does. */
export interface WritingReaction {
  reaction: 'vote' | 'favorite' | 'like'
  /** 1 for a manuscript, -1 against it; 0 for whatever is no vote. */
  side: number
  total: number
  mine?: number
}

export interface WritingPost extends ListedPost {
  layout?: PostLayout
  manuscript_excerpt?: string
  /** The comment of a manuscript's editor. */
  editor_note?: string
  vote_count?: number
  my_vote_side?: 1 | -1
  /** `answer` where the record is an answer of its reader. */
  activity_kind?: string

  /** From here on only when it is opened. */
  body?: string
  /** Its reader has written it. */
  owner?: boolean
  replies?: WritingReply[]
  reactions?: WritingReaction[]
}

export const titleOf = ({ layout, title }: WritingPost) => layout?.title || title || '无题'

/** Rows with the same one are the same row. */
export const postKey = ({ kind, id, answer_id, reply_id }: WritingPost) =>
  [kind, id, answer_id || 0, reply_id || 0].join(':')
