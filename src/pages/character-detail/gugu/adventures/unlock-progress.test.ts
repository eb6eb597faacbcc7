import { expect, it } from 'vitest'
import { totalPointsProgress, playStatusText, unlockProgress, unlockPointsOf } from './unlock-progress'

it.each([
  [
    'an unlocked adventure is marked as 可使用 (ready to use)',
    { is_unlocked: 1, unlock_gugu: 50 },
    '可使用',
    0.4,
  ],
  [
    'an adventure that points cannot unlock is marked as 限定获取 (limited)',
    { is_limited: 1 },
    '限定获取',
    0,
  ],
  ['an adventure that takes 50 points shows that 30 are missing', { unlock_gugu: '50' }, '还差 30 点', 0.4],
  [
    'an adventure whose own counter is at 5 of 8 points shows that 3 are missing',
    { progress_target: 8, progress_current: 5, unlock_gugu: 50 },
    '还差 3 点',
    5 / 8,
  ],
  [
    'a locked adventure that takes only 10 points shows that none are missing',
    { progress_target: null, unlock_gugu: 10 },
    '还差 0 点',
    1,
  ],
])('for a user with 20 points, %s', (_, adventure, text, progress) => {
  expect(playStatusText({ id: 1, ...adventure }, 20)).toBe(text)
  expect(unlockProgress(adventure, 20)).toBe(progress)
})

it('the progress bar for the next adventure counts all points of the user, even if this adventure has a counter of its own', () => {
  const goal = { unlock_gugu: 50, progress_target: 20 }
  expect([unlockPointsOf(goal), totalPointsProgress(goal, 20)]).toEqual([20, 0.4])
})
