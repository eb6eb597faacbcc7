import type { CreatorAchievement } from '@/api/records/creator-center'
import { numberIn } from '@/api/replies'

/** Progress never goes beyond its target. */
export function achievementProgress({ progress, condition_value }: CreatorAchievement) {
  const target = numberIn(condition_value)
  const done = Math.min(numberIn(progress), target)
  return {
    done,
    target,
    missing: Math.max(target - done, 0),
    percent: target > 0 ? Math.round((done / target) * 100) : 0,
  }
}
