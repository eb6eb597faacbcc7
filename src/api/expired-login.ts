import { parseJson } from '@/platform/json'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

/**
 * Storage key for the id of the user whose login has expired. If the same user signs in again, the login page closes,
 * and the user is back on the page that was open before. For any other user, all open pages are closed, because they
 * may show data of the previous user.
 *
 * The id is stored on the device because the app may be closed before somebody signs in.
 */
const storageKey = 'ended_login'

export function storeExpiredUserId(storedUser: unknown) {
  try {
    setStorage(storageKey, userIdOf(storedUser) || 'unknown')
  } catch {
    // The device is full, so the id cannot be stored. After the next login, the app cannot tell that it is the same
    // user. It then opens the home tab instead of the page that was open before.
  }
}

/**
 * Returns the id of the user whose login has expired, and deletes it from the device. Returns an empty string if no
 * login has expired since the last call.
 */
export function readAndClearExpiredUserId() {
  const id = getStorage<string>(storageKey)
  removeStorage(storageKey)
  return id
}

function userIdOf(stored: unknown): string {
  const user = parseJson(stored)
  return String(user?.id ?? user?.user_id ?? '')
}
