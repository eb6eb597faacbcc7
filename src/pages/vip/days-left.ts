import type { User } from '@/api/records/user'
import { toEpochSeconds } from '@/shell/formatters'

const secondsPerDay = 86_400

/** Returns how many days of the membership are left. A day that has begun counts as a whole one. */
export function daysLeftText({ is_vip, vip_expire_time }: User): string {
  if (!Number(is_vip)) return '0'
  if (!vip_expire_time) return '已过期'
  const left = toEpochSeconds(vip_expire_time) - Date.now() / 1000
  return String(Math.max(Math.ceil(left / secondsPerDay), 0))
}
