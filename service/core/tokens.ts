import type { UserRow } from '../users/rows.ts'
import type { Store } from './call.ts'

/**
 * Creates a login token. It contains the user's id, so that users stay signed in when the service restarts. It
 * contains no dots, because tests end a login by setting `endedTokens.TOKEN`, and such paths are split at dots.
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
