import type { Store, UserRow } from './store.ts'

/** Tokens tell their user, so that a login outlives a restart of the service and its data. */
export function makeToken(user: UserRow) {
  const claims = btoa(JSON.stringify({ user_id: user.id })).replace(/=+$/, '')
  return `quillmere.${claims}.${crypto.randomUUID()}`
}

export function userOfToken(store: Store, token: string): UserRow | undefined {
  const [head, claims, tail] = token.split('.')
  if (head !== 'quillmere' || !tail || store.endedTokens[token]) return undefined
  try {
    return store.users[JSON.parse(atob(claims)).user_id]
  } catch {
    return undefined
  }
}
