import { parseJson } from '@/platform/json'

/**
 * Whose login the service has ended. The login page opened for it takes the id: the same user then returns to the
 * page beneath, anybody else starts at the home tab.
 */
let endedUser = ''

export function noteEndedLogin(storedUser: unknown) {
  endedUser = userIdOf(storedUser)
}

/** The id as text, empty when no login has ended since or nobody knows whose. Reads once. */
export function takeEndedLogin() {
  const id = endedUser
  endedUser = ''
  return id
}

function userIdOf(stored: unknown): string {
  const user = parseJson(stored)
  return String(user?.id ?? user?.user_id ?? '')
}
