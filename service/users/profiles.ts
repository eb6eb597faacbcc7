import type { OpenCall } from '../core/call.ts'
import type { UserRow } from './rows.ts'

/** The public profile of a user, and whether the visitor follows that user. */
export const profileOf = ({ store, user: visitor }: OpenCall, user: UserRow) => ({
  id: user.id,
  username: user.username,
  avatar: user.avatar,
  bio: user.bio,
  followers_count: user.followers_count,
  following_count: user.following_count,
  total_likes_received: user.total_likes_received,
  is_following: Boolean(store.follows[`${visitor?.id}:${user.id}`]),
  is_self: visitor === user,
})
