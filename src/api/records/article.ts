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
}

/** A picture that leads somewhere: to an address, or to an article. */
export interface Banner {
  id: Id
  image: string
  title?: string
  external_url?: string
  article_id?: Id
}
