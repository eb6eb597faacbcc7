import type { UserRow } from '../users/rows.ts'
import type { Store } from './call.ts'

/**
 * Creates a login token that contains the user's id, so that users stay signed in when the service restarts. It has
 * no dots, because `/__service/set`, which changes the service's data, splits paths such as `novels.1.title` at the
 * dots.
 */
export function makeToken(user: UserRow) {
  const claims = btoa(JSON.stringify({ user_id: user.id })).replace(/=+$/, '')
  return `quillmere_${claims}_${crypto.randomUUID()}`
}

export function userOfToken(store: Store, token: string): UserRow | undefined {
  const [head, claims, tail] = token.split('_')
  if (head !== 'quillmere' || !tail || store.endedTokens[token]) return undefined
  try {
    return store.users[JSON.parse(atob(claims)).user_id]
  } catch {
    return undefined
  }
}
