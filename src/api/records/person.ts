import type { Id } from './reply'

/** Somebody with an account, as lists name them. */
export interface FollowListEntry {
  id?: Id
  username?: string
  avatar?: string
  followers_count?: number
}

/** Somebody as visitors of their page see them. */
export interface Person extends FollowListEntry {
  bio?: string
  following_count?: number
  total_likes_received?: number
  /** Whether the visitor does. */
  is_following?: boolean | number
  /** The visitor is this very person. */
  is_self?: boolean | number
}

export interface FoundUser extends FollowListEntry {
  nickname?: string
  bio?: string
}

/** An article or a public library of a creator. */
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
