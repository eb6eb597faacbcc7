import { parseJson } from '@/platform/json'
import { accountKey, uniqueValues, storedAccount } from './supplements'

/**
 * Returns the ids of the posts that a reader of the website has seen in a list, separated by commas, the latest
 * first. Adds the ids in `visible` to them. The ids are stored until the browser tab is closed, because the website
 * loads a new page for each post.
 */
export function writingFrontHistory(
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
