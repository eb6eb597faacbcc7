import type { CreatorAchievement } from '@/api/records/creator-center'
import { numberOrZero } from '@/api/replies'

/** Returns the progress of an achievement. `done` never exceeds `target`, even if the creator has done more. */
export function achievementProgress({ progress, condition_value }: CreatorAchievement) {
  const target = numberOrZero(condition_value)
  const done = Math.min(numberOrZero(progress), target)
  return {
    done,
    target,
    remaining: Math.max(target - done, 0),
    percent: target > 0 ? Math.round((done / target) * 100) : 0,
  }
}
