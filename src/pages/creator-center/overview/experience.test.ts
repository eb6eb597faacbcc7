import { expect, test } from 'vitest'
import { experienceProgress } from './experience'

test.each([
  [
    'a creator without experience still sees a small part of the experience bar filled',
    [0, 100, 0],
    { text: '0 / 100', remainingExp: 100, percent: 2 },
  ],
  [
    'a creator with 680 of 1000 experience points sees 68% of the bar',
    [680, 1000, 0],
    { text: '680 / 1000', remainingExp: 320, percent: 68 },
  ],
  [
    'a creator with more experience than the level needs sees a full bar',
    [150, 100, 0],
    { text: '150 / 100', remainingExp: 0, percent: 100 },
  ],
  [
    'a level that needs no experience has a full bar',
    [0, 0, 0],
    { text: '0 / 0', remainingExp: 0, percent: 100 },
  ],
  ['the highest level has a full bar', [40, 1000, 1], { text: '40 / 40', isMaxLevel: true, percent: 100 }],
])('%s', (_, [exp_progress, exp_progress_need, exp_is_max], shown) => {
  expect(experienceProgress({ exp_progress, exp_progress_need, exp_is_max })).toMatchObject(shown)
})
