import type { Id } from './reply'

/** The signed-in user. Some fields have two names, such as `id` and `user_id`. A reply can contain either. */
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
  /** The user's balance of credits (字包). */
  word_count?: number
  /** The user's balance of money. The balance of credits is in `word_count`. */
  balance?: number | string
  invite_code?: string
  register_days?: number
  following_count?: number
  followers_count?: number
  total_likes_received?: number
}

/** The reply with the signed-in user. Some calls send the fields directly, others send them in `user`. */
export type UserReply = User & { user?: User }

/** The reply after the user has signed in or registered. The app sends `token` with its later requests. */
export interface Login {
  token: string
  user?: Partial<User>
}

/** What the app needs to know to show the price of a new username. Only the first change is free. */
export interface RenamePrice {
  /** Whether the user has never changed the username before. */
  isFirstChange?: boolean
  /** The user's balance of credits. */
  currentWords?: number
}
