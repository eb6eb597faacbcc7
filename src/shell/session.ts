import type { ApiReply } from '@/api/records/reply'
import type { UserReply, User } from '@/api/records/user'
import { isSuccess, replyData, parseRecord, numberOrZero } from '@/api/replies'
import { parseJson } from '@/platform/json'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

/** The service names some fields differently from reply to reply; the first filled one counts. */
const names = {
  id: ['id', 'user_id'],
  username: ['username', 'user_name', 'nickname'],
  avatar: ['avatar', 'avatar_url'],
  phone: ['phone', 'mobile'],
}

function withOwnNames(record: Record<string, unknown>): Partial<User> {
  const user = { ...record }
  for (const [name, alternatives] of Object.entries(names)) {
    const filled = alternatives.find((key) => record[key])
    if (filled) user[name] = record[filled]
  }
  if (user.id) user.id = numberOrZero(user.id)
  return user
}

/** The signed-in user as last stored, or null when there is none that can be read. */
export function readUser(): User | null {
  const stored = parseJson(getStorage('user'))
  if (!stored || typeof stored !== 'object' || Array.isArray(stored)) return null
  return Object.keys(stored).length ? (withOwnNames(stored) as User) : null
}

/** The user of whom a reply tells; undefined where it tells of none. */
export function userIn(reply: ApiReply<UserReply> | null | undefined): Partial<User> | undefined {
  if (!isSuccess(reply)) return undefined
  const data = replyData(reply)
  return parseRecord(data.user) ?? data
}

export function storeLogin(token: string, user?: Partial<User> | null) {
  // Without room for the user there is no login either.
  setStorage('user', user ?? '')
  setStorage('token', token)
}

/** What the device has noted for one user is nothing for the next. */
export const clearAccountCaches = () => ['unreadCount', 'debug_prompt'].forEach(removeStorage)

export function clearLogin() {
  removeStorage('token')
  removeStorage('user')
  clearAccountCaches()
}

/** Takes newer values over into the stored record. */
export function updateUser(part: Partial<User>) {
  setStorage('user', { ...readUser(), ...withOwnNames(part as Record<string, unknown>) })
}
