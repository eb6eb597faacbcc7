import type { Id } from './reply'

/** The fields that all articles, works and posts in a feed have in common. */
interface WritingRecord {
  id: Id
  title?: string
  summary?: string
  excerpt?: string
  category?: string
  /** The kind of the entry as a text for the user, such as 世界大陆. It is shown if `category` is empty. */
  label?: string
  author?: string
  author_id?: Id
  author_avatar?: string
  /** The address of the picture. If it is missing, `image` names a picture that comes with the app. */
  image_url?: string
  image?: string
  deadline?: string
  /** The number of comments, or of answers if `answer_count` is missing. */
  reply_count?: number
  like_count?: number
  favorite_count?: number
  /** If this is above 0, the entry is pinned to the top of the feed. The highest number comes first. */
  pin_priority?: number | string
}

/** An article, or a character, a world or a story that a user has shared. */
export interface FeedEntry extends WritingRecord {
  kind: string
  /** The id with which the author's page (`creator-profile`) is opened. Only set for articles. */
  creator_profile_id?: Id
  tags?: string[]
  /** The picture on the card of a character. */
  spotlight_url?: string
}

/** A page of entries of the same kind, such as articles. The home feed loads several kinds with one request. */
export interface WritingSource {
  /** False if the service could not load the entries of this kind. */
  ready?: boolean
  items?: FeedEntry[]
  has_more?: boolean
  next_cursor?: string | null
  /** Whether the service has sorted the entries by what the user has already seen. */
  refresh_applied?: boolean
}

/** A post in the writing community: a topic, an answer, a request for help or a manuscript. */
export interface ListedPost extends WritingRecord {
  kind: string
  /** The id of the answer, if the post is an answer. `id` is then the id of the topic. */
  answer_id?: Id
  reply_id?: Id
  /**
   * The id of something that the user has done, such as liking the post. Only set in the list of the user's own
   * activities.
   */
  activity_id?: Id
  /** The beginning of the comment or answer that the user has written, liked or saved, if any. */
  activity_excerpt?: string
  activity_at?: string
  /** The title and the pictures with which the post is shown to readers. */
  layout?: { title?: string; images?: string[]; image_count?: number }
  created_at?: string
  answer_count?: number
  /**
   * The 啾币 (coins for gifts) that the author of a request for help offers for the best answer. Empty for other posts.
   */
  help_bounty?: number | string | null
}

/** An entry that the service recommends in the feed: a writing tip, news of the app, or a call for submissions. */
export interface WritingFeature extends WritingRecord {
  feature_kind: 'tip' | 'platform' | 'call'
  sponsor?: string
  /** The website or app that is looking for texts. */
  platform?: string
  target_url?: string
}

/** An announcement that a platform or sponsor is looking for texts, which users can submit until the deadline. */
export interface WritingCall {
  id: Id
  title: string
  /** The website or app that is looking for texts. */
  platform?: string
  category?: string
  summary?: string
  sponsor?: string
  /** The last day for submissions, in Beijing time. It can include the time of day. */
  deadline?: string
  target_url?: string
  archived?: boolean
}
