import type { CreatorOverview } from '@/api/records/creator-center'
import { numberOrZero } from '@/api/replies'

type Experience = Pick<CreatorOverview, 'exp_progress' | 'exp_progress_need' | 'exp_is_max'>

/**
 * Returns the creator's progress within the current level. `percent` is at least 2, so that a part of the bar is
 * always visible.
 */
export function experienceProgress({ exp_progress, exp_progress_need, exp_is_max }: Experience) {
  const done = numberOrZero(exp_progress)
  const need = numberOrZero(exp_progress_need)
  const isMaxLevel = Boolean(numberOrZero(exp_is_max))
  const share = isMaxLevel || need <= 0 ? 1 : done / need
  return {
    isMaxLevel,
    text: `${done} / ${isMaxLevel ? done : need}`,
    remainingExp: Math.max(need - done, 0),
    percent: Math.min(Math.max(Math.round(share * 100), 2), 100),
  }
}
