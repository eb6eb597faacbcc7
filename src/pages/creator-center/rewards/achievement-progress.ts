import type { CreatorAchievement } from '@/api/records/creator-center'

/** Progress never goes beyond its target. */
export function achievementProgress({ progress, condition_value }: CreatorAchievement) {
  const target = Number(condition_value) || 0
  const done = Math.min(Number(progress) || 0, target)
  return {
    done,
    target,
    missing: Math.max(target - done, 0),
    percent: target > 0 ? Math.round((done / target) * 100) : 0,
  }
}
