import { parseJson } from '@/platform/json'
import { accountKey, uniqueValues, storedAccount } from './supplements'

/**
 * Adds the ids in `visible` to the posts that a reader of the website has seen in a list. Returns the ids of all seen
 * posts, separated by commas, the latest first.
 *
 * The website loads a new page for each post, and variables are lost then. So the ids are stored until the browser
 * tab is closed.
 */
export function mergeSeenPosts(
  source: string,
  visible: string[] = [],
  limit = 64,
  account = storedAccount(),
): string {
  const key = `writing-feed-seen:${accountKey(account)}:${source}`
  const stored = parseJson(sessionStorage.getItem(key))
  const seen = uniqueValues([...visible, ...(Array.isArray(stored) ? stored : [])], limit)
  try {
    if (visible.length) sessionStorage.setItem(key, JSON.stringify(seen))
  } catch {
    // If the storage is full, the next visit may show the same posts again.
  }
  return seen.join(',')
}
