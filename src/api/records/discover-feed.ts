import type { Id } from './reply'

interface FeedPerson {
  id?: Id
  name?: string
  avatar?: string
}

export interface DiscoverFeedItem {
  content_type: string
  content_id: Id
  cover?: string
  title?: string
  summary?: string
  /** The kind of work, as a text for the user. If it is missing, the app chooses a text that fits `content_type`. */
  type_label?: string
  author?: FeedPerson
  stats?: { heat?: number; likes?: number }
  /** The character who has written the post. Only set if the card shows a moment (a short post by a character). */
  character_id?: Id
  character?: FeedPerson
  character_name?: string
  character_avatar?: string
  /** The page or web address that a pinned promotion opens. Other cards have no link. */
  link_url?: string
  target_type?: string
}

/**
 * An image that opens a page when the user taps it. If `target_type` is "url", it opens the address in `target_url`.
 * If it is "public_library", it opens the list of public libraries. Otherwise it opens the article, library or other
 * record with the id `target_id`.
 */
export interface DiscoverBanner {
  id: Id
  image?: string
  title?: string
  target_type?: string
  target_id?: Id
  target_url?: string
}
