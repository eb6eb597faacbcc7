import type { Id } from './reply'

/** A user as an entry in a list, such as the list of somebody's followers. */
export interface FollowListEntry {
  id?: Id
  username?: string
  avatar?: string
  followers_count?: number
}

export interface PublicProfile extends FollowListEntry {
  bio?: string
  following_count?: number
  total_likes_received?: number
  is_following?: boolean | number
  is_self?: boolean | number
}

export interface FoundUser extends FollowListEntry {
  nickname?: string
  bio?: string
}

/** A work on the page of its creator: an article, or a public library (material that AI can use when it writes). */
export interface CreatorWork {
  id: Id
  cover_image?: string
  title?: string
  name?: string
  summary?: string
  description?: string
  category?: string
  heat_score?: number
  like_count?: number
}
