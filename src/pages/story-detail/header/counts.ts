import { numberOrZero } from '@/api/replies'

/**
 * Shortens the number of likes, comments or favourites, for example to 1.2k, 10w or 99w+. `w` stands for 万 (10,000).
 */
export function formatStoryCount(value: unknown): string {
  const count = numberOrZero(value)
  if (count >= 1_000_000) return '99w+'
  if (count >= 100_000) return `${Math.floor(count / 10_000)}w`
  return count >= 1000 ? `${Number((count / 1000).toFixed(1))}k` : String(count)
}
