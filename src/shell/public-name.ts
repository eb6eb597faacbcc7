/**
 * Returns a user's name as other users may see it. Six digits in a row may be part of a phone number, so such a name
 * is replaced by 墨友.
 */
export function publicName(name: unknown, fallback = '墨友'): string {
  const text = String(name ?? '').trim()
  return /\d{6}/.test(text) ? '墨友' : text || fallback
}
