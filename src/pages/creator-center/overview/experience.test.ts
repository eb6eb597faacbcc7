import { expect, test } from 'vitest'
import { experienceOf } from './experience'

test.each([
  ['nothing yet', [0, 100, 0], { text: '0 / 100', missing: 100, percent: 2 }],
  ['on the way', [680, 1000, 0], { text: '680 / 1000', missing: 320, percent: 68 }],
  ['more than it takes', [150, 100, 0], { text: '150 / 100', missing: 0, percent: 100 }],
  ['a level that needs nothing', [0, 0, 0], { text: '0 / 0', missing: 0, percent: 100 }],
  ['the top level', [40, 1000, 1], { text: '40 / 40', isTop: true, percent: 100 }],
])('%s', (_, [exp_progress, exp_progress_need, exp_is_max], shown) => {
  expect(experienceOf({ exp_progress, exp_progress_need, exp_is_max })).toMatchObject(shown)
})
