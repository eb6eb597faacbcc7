import type { GuguPlay } from '@/api/records/gugu'
import { numberOrZero } from '@/api/replies'

export type PartialAdventure = Partial<GuguPlay>

const isGiven = (value: unknown) => (value ?? null) !== null

export const unlockPointsOf = ({ progress_target, unlock_gugu }: PartialAdventure) =>
  numberOrZero(isGiven(progress_target) ? progress_target : unlock_gugu)

/**
 * An adventure with a `progress_target` counts its own points. All others use the total that the user has collected.
 */
const collectedPoints = ({ progress_target, progress_current }: PartialAdventure, totalPoints: number) =>
  isGiven(progress_target) ? numberOrZero(progress_current) : totalPoints

export const remainingPoints = (adventure: PartialAdventure, totalPoints: number) =>
  Math.max(0, unlockPointsOf(adventure) - collectedPoints(adventure, totalPoints))

/** Returns how far the user is from unlocking an adventure, from 0 to 1. */
export function unlockProgress(adventure: PartialAdventure, totalPoints: number) {
  const { progress_current } = adventure
  const collected = isGiven(progress_current) ? numberOrZero(progress_current) : totalPoints
  return unlockPointsOf(adventure) && Math.min(1, collected / unlockPointsOf(adventure))
}

/**
 * Returns the progress towards the next adventure that the user can unlock, from 0 to 1. It compares all 咕咕值 (points
 * that the user has collected with the character) with the points that unlock the adventure.
 */
export function totalPointsProgress({ unlock_gugu, progress_target }: PartialAdventure, totalPoints: number) {
  const target = numberOrZero(isGiven(unlock_gugu) ? unlock_gugu : progress_target)
  return target && Math.min(1, totalPoints / target)
}

export function playStatusText(adventure: GuguPlay, totalPoints: number) {
  if (adventure.is_unlocked) return '可使用'
  return adventure.is_limited ? '限定获取' : `还差 ${remainingPoints(adventure, totalPoints)} 点`
}
