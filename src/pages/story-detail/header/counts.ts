import { numberOrZero } from '@/api/replies'

/** 999, 1.2k, 100k, 10w, 99w+. */
export function formatStoryCount(value: unknown): string {
  const count = numberOrZero(value)
  if (count >= 1_000_000) return '99w+'
  if (count >= 100_000) return `${Math.floor(count / 10_000)}w`
  return count >= 1000 ? `${Number((count / 1000).toFixed(1))}k` : String(count)
}
