import type { UserRow } from '../users/rows.ts'
import type { Store } from './call.ts'

/**
 * Tokens tell their user, so that a login outlives a restart of the service and its data. They hold no dot: `set` takes
 * one as a part of its path.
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
