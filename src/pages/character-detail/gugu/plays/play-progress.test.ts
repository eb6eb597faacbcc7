import { expect, it } from 'vitest'
import { totalPointsProgress, playStatusText, unlockProgress, unlockPointsOf } from './play-progress'

it.each([
  [{ is_unlocked: 1, unlock_gugu: 50 }, '可使用', 0.4],
  [{ is_limited: 1 }, '限定获取', 0],
  [{ unlock_gugu: '50' }, '还差 30 点', 0.4],
  [{ progress_target: 8, progress_current: 5, unlock_gugu: 50 }, '还差 3 点', 5 / 8],
  [{ progress_target: null, unlock_gugu: 10 }, '还差 0 点', 1],
])('at the adventure %j, a user with 20 points reads "%s"', (play, text, progress) => {
  expect(playStatusText({ id: 1, ...play }, 20)).toBe(text)
  expect(unlockProgress(play, 20)).toBe(progress)
})

it('the next adventure to unlock shows its own target, but its progress bar counts all points of the user', () => {
  const goal = { unlock_gugu: 50, progress_target: 20 }
  expect([unlockPointsOf(goal), totalPointsProgress(goal, 20)]).toEqual([20, 0.4])
})
