import type { CreatorAchievement } from '@/api/records/creator-center'
import { numberOrZero } from '@/api/replies'

/** Progress never goes beyond its target. */
export function achievementProgress({ progress, condition_value }: CreatorAchievement) {
  const target = numberOrZero(condition_value)
  const done = Math.min(numberOrZero(progress), target)
  return {
    done,
    target,
    missing: Math.max(target - done, 0),
    percent: target > 0 ? Math.round((done / target) * 100) : 0,
  }
}
