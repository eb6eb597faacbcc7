/** What somebody is called before others: as they are named, but never by a phone number. */
export function publicName(name: unknown, fallback = '墨友'): string {
  const text = String(name ?? '').trim()
  return /\d{6}/.test(text) ? '墨友' : text || fallback
}
