import type { CreatorAchievement } from '@/api/records/creator-center'
import { numberOrZero } from '@/api/replies'

/** Returns the progress of an achievement. `achieved` never exceeds `target`, even if the creator has done more. */
export function achievementProgress({ progress, condition_value }: CreatorAchievement) {
  const target = numberOrZero(condition_value)
  const achieved = Math.min(numberOrZero(progress), target)
  return {
    achieved,
    target,
    remaining: Math.max(target - achieved, 0),
    percent: target > 0 ? Math.round((achieved / target) * 100) : 0,
  }
}
