import { numberOrZero } from '@/api/replies'

/** Half a tenth goes up. */
const inTenths = (value: number, unit: number) => Math.round((value * 10) / unit) / 10

/** 9999, 1.0w, 12.3w. */
export function formatHeat(value: unknown): string {
  const heat = numberOrZero(value)
  return heat >= 10_000 ? `${inTenths(heat, 10_000).toFixed(1)}w` : String(heat)
}

/** 9999, 1万, 1.6万. */
export function formatHeatWan(value: unknown): string {
  const heat = Math.round(numberOrZero(value))
  return heat >= 10_000 ? `${inTenths(heat, 10_000)}万` : String(heat)
}

export function formatCount999(value: unknown): string {
  const count = numberOrZero(value)
  return count > 999 ? '999+' : String(count)
}

/** 999, 1.5k, 1w, 999w+. */
export function formatGuguValue(value: unknown): string {
  const points = numberOrZero(value)
  if (points >= 9_990_000) return '999w+'
  if (points >= 10_000) return `${inTenths(points, 10_000)}w`
  return points >= 1000 ? `${inTenths(points, 1000)}k` : String(points)
}
