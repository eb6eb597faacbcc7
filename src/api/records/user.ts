import type { Id } from './reply'

/** The signed-in user. The service names some fields in two ways: readers accept both. */
export interface User {
  id?: Id
  user_id?: Id
  username?: string
  user_name?: string
  nickname?: string
  avatar?: string
  avatar_url?: string
  phone?: string
  mobile?: string
  bio?: string
  is_vip?: boolean | number
  vip_expire_time?: string
  /** The word balance (字包), in words. */
  word_count?: number
  /** The money balance. */
  balance?: number | string
  invite_code?: string
  register_days?: number
  following_count?: number
  followers_count?: number
  total_likes_received?: number
}

/** The signed-in user as the service tells it: some replies hold the record in another. */
export type UserReply = User & { user?: User }

/** What whoever signs in gets. */
export interface Login {
  token: string
  user?: Partial<User>
}

/** What another name costs. */
export interface RenamePrice {
  /** The first change is free. */
  isFirstChange?: boolean
  /** The word balance. */
  currentWords?: number
}
