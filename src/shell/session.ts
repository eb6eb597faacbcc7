import type { ApiReply } from '@/api/records/reply'
import type { UserReply, User } from '@/api/records/user'
import { isSuccess, replyData, parseRecord, numberOrZero } from '@/api/replies'
import { parseJson } from '@/platform/json'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

/** The service sends the same field under different names. The first of them that has a value is used. */
const fieldAliases = {
  id: ['id', 'user_id'],
  username: ['username', 'user_name', 'nickname'],
  avatar: ['avatar', 'avatar_url'],
  phone: ['phone', 'mobile'],
}

function normalizeFieldNames(record: Record<string, unknown>): Partial<User> {
  const user = { ...record }
  for (const [name, alternatives] of Object.entries(fieldAliases)) {
    const filled = alternatives.find((key) => record[key])
    if (filled) user[name] = record[filled]
  }
  if (user.id) user.id = numberOrZero(user.id)
  return user
}

/** Returns the signed-in user as stored on the device, or null. */
export function readUser(): User | null {
  const stored = parseJson(getStorage('user'))
  if (!stored || typeof stored !== 'object' || Array.isArray(stored)) return null
  return Object.keys(stored).length ? (normalizeFieldNames(stored) as User) : null
}

/**
 * Returns the user that a reply contains, either in its field `user` or directly. Returns undefined if the request
 * was refused.
 */
export function userIn(reply: ApiReply<UserReply> | null | undefined): Partial<User> | undefined {
  if (!isSuccess(reply)) return undefined
  const data = replyData(reply)
  return parseRecord(data.user) ?? data
}

export function storeLogin(token: string, user?: Partial<User> | null) {
  // Stores the user first: if this fails because the device is full, no token without a user is left behind.
  setStorage('user', user ?? '')
  setStorage('token', token)
}

/** Deletes stored data of the signed-in user, so that it does not appear for the next one. */
export const clearAccountCaches = () => ['unreadCount', 'debug_prompt'].forEach(removeStorage)

export function clearLogin() {
  removeStorage('token')
  removeStorage('user')
  clearAccountCaches()
}

export function updateStoredUser(changes: Partial<User>) {
  setStorage('user', { ...readUser(), ...normalizeFieldNames(changes as Record<string, unknown>) })
}
