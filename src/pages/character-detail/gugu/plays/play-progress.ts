import type { GuguAdventure } from '@/api/records/gugu'
import { numberOrZero } from '@/api/replies'

export type PartialPlay = Partial<GuguAdventure>

const isGiven = (value: unknown) => (value ?? null) !== null

/** Returns the number of points that unlocks an adventure. */
export const unlockPointsOf = ({ progress_target, unlock_gugu }: PartialPlay) =>
  numberOrZero(isGiven(progress_target) ? progress_target : unlock_gugu)

/**
 * An adventure with a `progress_target` counts its own points. All others use the total that the user has collected.
 */
const collectedPoints = ({ progress_target, progress_current }: PartialPlay, totalPoints: number) =>
  isGiven(progress_target) ? numberOrZero(progress_current) : totalPoints

export const remainingPoints = (play: PartialPlay, totalPoints: number) =>
  Math.max(0, unlockPointsOf(play) - collectedPoints(play, totalPoints))

/** Returns how far the user is from unlocking an adventure, from 0 to 1. */
export function unlockProgress(play: PartialPlay, totalPoints: number) {
  const { progress_current } = play
  const collected = isGiven(progress_current) ? numberOrZero(progress_current) : totalPoints
  return unlockPointsOf(play) && Math.min(1, collected / unlockPointsOf(play))
}

/**
 * Returns the progress towards the next adventure that the user can unlock, from 0 to 1. It compares all 咕咕值 (points
 * that the user has collected with the character) with the points that unlock the adventure.
 */
export function totalPointsProgress({ unlock_gugu, progress_target }: PartialPlay, totalPoints: number) {
  const target = numberOrZero(isGiven(unlock_gugu) ? unlock_gugu : progress_target)
  return target && Math.min(1, totalPoints / target)
}

export function playStatusText(play: GuguAdventure, totalPoints: number) {
  if (play.is_unlocked) return '可使用'
  return play.is_limited ? '限定获取' : `还差 ${remainingPoints(play, totalPoints)} 点`
}
