import type { CreatorOverview } from '@/api/records/creator-center'
import { numberIn } from '@/api/replies'

type Experience = Pick<CreatorOverview, 'exp_progress' | 'exp_progress_need' | 'exp_is_max'>

/** How far somebody has come within a level. A little of the bar always shows. */
export function experienceOf({ exp_progress, exp_progress_need, exp_is_max }: Experience) {
  const done = numberIn(exp_progress)
  const need = numberIn(exp_progress_need)
  const isTop = Boolean(numberIn(exp_is_max))
  const share = isTop || need <= 0 ? 1 : done / need
  return {
    isTop,
    text: `${done} / ${isTop ? done : need}`,
    missing: Math.max(need - done, 0),
    percent: Math.min(Math.max(Math.round(share * 100), 2), 100),
  }
}
