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
