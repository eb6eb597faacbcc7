/** What the writing community talks about: a topic, an answer to one, or a request for help. */
export interface PostRow {
  id: number
  kind: 'discussion' | 'help'
  /** 0: the topic itself. */
  answer_id: number
  title: string
  category: string
  excerpt: string
  author: string
  author_id: number
  author_avatar: string
  image_url: string
  created_at: string
  reply_count: number
  answer_count: number
  like_count: number
  favorite_count: number
  help_bounty: number
}

/** A call for submissions. */
export interface CallRow {
  id: number
  title: string
  platform: string
  category: string
  summary: string
  sponsor: string
  /** A day in Beijing, with or without a time. */
  deadline: string
  target_url: string
  archived: boolean
  /** Above 0: at the top of the home feed. */
  pin_priority: number
}
