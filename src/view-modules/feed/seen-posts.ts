import { parseJson } from '@/platform/json'
import { accountKey, firstUniqueValues, storedAccount } from './supplements'

/**
 * Stores which rows of a list a reader of the website has seen. Returns the ids of the last `limit` seen rows,
 * separated by commas, the latest first. Without `newIds`, only returns them.
 *
 * The website loads a new page for each post, and variables are lost then. So the ids are stored until the browser
 * tab is closed.
 */
export function writingFrontHistory(
  listName: string,
  newIds: string[] = [],
  limit = 64,
  account = storedAccount(),
): string {
  const key = `writing-feed-seen:${accountKey(account)}:${listName}`
  const stored = parseJson(sessionStorage.getItem(key))
  const seen = firstUniqueValues([...newIds, ...(Array.isArray(stored) ? stored : [])], limit)
  try {
    if (newIds.length) sessionStorage.setItem(key, JSON.stringify(seen))
  } catch {
    // If the storage is full, the next visit may show the same posts again.
  }
  return seen.join(',')
}
