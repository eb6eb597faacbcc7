import type { GuguPlay } from '@/api/records/gugu'
import { numberOrZero } from '@/api/replies'

export type Goal = Partial<GuguPlay>

const isSaid = (value: unknown) => (value ?? null) !== null

/** The points that open a play. */
export const targetOf = ({ progress_target, unlock_gugu }: Goal) =>
  numberOrZero(isSaid(progress_target) ? progress_target : unlock_gugu)

/** Some count points of their own. */
const collectedFor = ({ progress_target, progress_current }: Goal, total: number) =>
  isSaid(progress_target) ? numberOrZero(progress_current) : total

export const remainingFor = (play: Goal, total: number) =>
  Math.max(0, targetOf(play) - collectedFor(play, total))

/** From 0 to 1. */
export function progressOf(play: Goal, total: number) {
  const { progress_current } = play
  const collected = isSaid(progress_current) ? numberOrZero(progress_current) : total
  return targetOf(play) && Math.min(1, collected / targetOf(play))
}

/** Of the goal that all points lead to: measured by them, where they are what opens it. */
export function goalProgress({ unlock_gugu, progress_target }: Goal, total: number) {
  const target = numberOrZero(isSaid(unlock_gugu) ? unlock_gugu : progress_target)
  return target && Math.min(1, total / target)
}

export function playStatusText(play: GuguPlay, total: number) {
  if (play.is_unlocked) return '可使用'
  return play.is_limited ? '限定获取' : `还差 ${remainingFor(play, total)} 点`
}
