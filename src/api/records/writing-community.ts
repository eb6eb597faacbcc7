import type { Id } from './reply'

/** What articles, works and posts of a feed have in common. */
interface WritingRecord {
  id: Id
  title?: string
  summary?: string
  excerpt?: string
  category?: string
  label?: string
  author?: string
  author_id?: Id
  author_avatar?: string
  image_url?: string
  image?: string
  deadline?: string
  reply_count?: number
  like_count?: number
  favorite_count?: number
  /** Above 0: it stands at the top, the highest first. */
  pin_priority?: number | string
}

/** An article, or a character, a world or a story that a user has made. */
export interface WritingSourceItem extends WritingRecord {
  kind: string
  creator_profile_id?: Id
  tags?: string[]
  spotlight_url?: string
}

/** One kind of them. */
export interface WritingSource {
  /** False when it could not be asked. */
  ready?: boolean
  items?: WritingSourceItem[]
  has_more?: boolean
  next_cursor?: string | null
  refresh_applied?: boolean
}

/** A topic, an answer to one, a request for help or a manuscript. */
export interface WritingPost extends WritingRecord {
  kind: string
  /** Set for an answer; `id` is that of its topic. */
  answer_id?: Id
  reply_id?: Id
  /** In a list of what a user has done: that deed, its words if it has any, and its time. */
  activity_id?: Id
  activity_excerpt?: string
  activity_at?: string
  layout?: { title?: string; images?: string[]; image_count?: number }
  created_at?: string
  answer_count?: number
  /** 啾币 for the best answer; empty where there is no such thing. */
  help_bounty?: number | string | null
}

/** Something that the service recommends: a writing tip, news of the app, or a call for submissions. */
export interface WritingFeature extends WritingRecord {
  feature_kind: 'tip' | 'platform' | 'call'
  sponsor?: string
  platform?: string
  target_url?: string
}

/** A call for submissions. */
export interface CallForSubmissions {
  id: Id
  title: string
  platform?: string
  category?: string
  summary?: string
  sponsor?: string
  /** A day in Beijing, with or without a time. */
  deadline?: string
  target_url?: string
  archived?: boolean
}
