import type { Id } from './reply'

interface Named {
  id?: Id
  name?: string
  avatar?: string
}

/** A card of what there is to discover. */
export interface DiscoverFeedItem {
  content_type: string
  content_id: Id
  cover?: string
  title?: string
  summary?: string
  /** Takes the place of what its kind is called. */
  type_label?: string
  author?: Named
  stats?: { heat?: number; likes?: number }
  /** Of a moment: who tells it. */
  character_id?: Id
  character?: Named
  character_name?: string
  character_avatar?: string
  /** Of a pinned promotion: where it leads. */
  link_url?: string
  target_type?: string
}

/** A picture that leads to something, as `target_type` says: to a page with `target_id`, or for "url" to an address. */
export interface DiscoverBanner {
  id: Id
  image?: string
  title?: string
  target_type?: string
  target_id?: Id
  target_url?: string
}
