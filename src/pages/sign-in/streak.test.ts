import { expect, it } from 'vitest'
import { readRewards, defaultRewards } from './rewards'
import { streakMessage, weekProgress } from './streak'

it.each([
  [0, '开始连续签到，领取每日奖励'],
  [1, '再签6天获得3天VIP奖励'],
  [7, '恭喜！已获得7天奖励，继续加油！'],
  [22, '再签6天获得3天VIP奖励'],
  [28, '恭喜！已获得7天奖励，继续加油！'],
  [29, '再签1天获得15天VIP大奖'],
  [30, '太棒了！连续签到30天+，保持下去！'],
  [35, '恭喜！已获得7天奖励，继续加油！'],
])('after signing in on %i days in a row, the user reads: %s', (streak, text) =>
  expect(streakMessage(streak, defaultRewards)).toBe(text),
)

it.each([
  [0, false, 'next open open open open open prize', 0],
  [3, false, 'done done done next open open prize', 50],
  [4, true, 'done done done done open open prize', 67],
  [6, false, 'done done done done done done next', 100],
  [7, true, 'open open open open open open prize', 0],
  [14, false, 'next open open open open open prize', 0],
])(
  'after signing in on %i days in a row (today included: %s), the seven days up to the prize are shown as: %s',
  (streak, isSigned, states, filled) => {
    const { steps, progress } = weekProgress(streak, isSigned)
    expect([steps.join(' '), Math.round(progress)]).toEqual([states, filled])
  },
)

it.each([
  ['200', 200],
  ['150字', 150],
  [0, 100],
  ['很多', 100],
  [null, 100],
])('if the service sends %j as the daily reward, the reward is %i credits', (config_value, dailyCredits) =>
  expect(readRewards([{ config_key: 'daily_words', config_value }, { config_key: 'other' }])).toEqual({
    ...defaultRewards,
    dailyCredits,
  }),
)
