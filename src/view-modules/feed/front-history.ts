import { parseJson } from '@/platform/json'
import { accountKey, firstOfEach, storedAccount } from './supplements'

/**
 * Ids of what a reader has seen of a source while the browser was open, the latest first. The `visible` ones join it, and
 * it keeps at most `limit`.
 */
export function writingFrontHistory(
  source: string,
  visible: string[] = [],
  limit = 64,
  account = storedAccount(),
): string {
  const key = `writing-feed-seen:${accountKey(account)}:${source}`
  const stored = parseJson(sessionStorage.getItem(key))
  const seen = firstOfEach([...visible, ...(Array.isArray(stored) ? stored : [])], limit)
  try {
    if (visible.length) sessionStorage.setItem(key, JSON.stringify(seen))
  } catch {
    // The next visit may show them once more.
  }
  return seen.join(',')
}
