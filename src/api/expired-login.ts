import { parseJson } from '@/platform/json'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

/**
 * Whose login the service has ended, kept on the device, since the app may be closed before somebody signs in. The
 * login page takes the id: the same user then returns to the page beneath, anybody else starts at the home tab.
 */
const key = 'ended_login'

export function storeExpiredUserId(storedUser: unknown) {
  try {
    setStorage(key, userIdOf(storedUser) || 'unknown')
  } catch {
    // Without room for the note the next user starts at the home tab.
  }
}

/** The id as text, empty when no login has ended since. Reads once. */
export function readAndClearExpiredUserId() {
  const id = getStorage<string>(key)
  removeStorage(key)
  return id
}

function userIdOf(stored: unknown): string {
  const user = parseJson(stored)
  return String(user?.id ?? user?.user_id ?? '')
}
