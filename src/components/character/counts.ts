import { numberOrZero } from '@/api/replies'

/** Returns `value / unit` with one decimal. Rounded here, since `toFixed` would turn 1.15 into 1.1. */
const roundToTenths = (value: number, unit: number) => Math.round((value * 10) / unit) / 10

/** Returns texts such as 9999, 1.0w and 12.3w, where w stands for 万. */
export function formatHeat(value: unknown): string {
  const heat = numberOrZero(value)
  return heat >= 10_000 ? `${roundToTenths(heat, 10_000).toFixed(1)}w` : String(heat)
}

/** Returns texts such as 9999, 1万 and 1.6万. */
export function formatHeatWan(value: unknown): string {
  const heat = Math.round(numberOrZero(value))
  return heat >= 10_000 ? `${roundToTenths(heat, 10_000)}万` : String(heat)
}

export function formatCount999(value: unknown): string {
  const count = numberOrZero(value)
  return count > 999 ? '999+' : String(count)
}

/** Returns texts such as 999, 1.5k and 1w, but never more than 999w+. */
export function formatGuguValue(value: unknown): string {
  const points = numberOrZero(value)
  if (points >= 9_990_000) return '999w+'
  if (points >= 10_000) return `${roundToTenths(points, 10_000)}w`
  return points >= 1000 ? `${roundToTenths(points, 1000)}k` : String(points)
}
