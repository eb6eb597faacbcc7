import { expect, it } from 'vitest'
import { readRewards, defaultRewards } from './rewards'
import { streakMessage, weekProgress } from './streak'

it.each([
  [0, 'is invited to begin', '开始连续签到，领取每日奖励'],
  [1, 'reads that the reward for a week is 6 days away', '再签6天获得3天VIP奖励'],
  [7, 'is congratulated on the reward for a full week', '恭喜！已获得7天奖励，继续加油！'],
  [22, 'reads that the reward for the next full week is 6 days away', '再签6天获得3天VIP奖励'],
  [28, 'is congratulated on the reward for another full week', '恭喜！已获得7天奖励，继续加油！'],
  [29, 'reads that the reward for 30 days is one day away', '再签1天获得15天VIP大奖'],
  [30, 'is praised for 30 days', '太棒了！连续签到30天+，保持下去！'],
  [35, 'is congratulated on the reward for another full week', '恭喜！已获得7天奖励，继续加油！'],
])('after checking in on %i days in a row, the user %s', (streak, _, text) =>
  expect(streakMessage(streak, defaultRewards)).toBe(text),
)

it.each([
  [
    'the first one is marked as due if the user has never checked in',
    0,
    false,
    'next open open open open open prize',
    0,
  ],
  [
    'the fourth one is marked as due after check-ins on three days in a row',
    3,
    false,
    'done done done next open open prize',
    50,
  ],
  [
    'none is marked as due if the user has already checked in today',
    4,
    true,
    'done done done done open open prize',
    67,
  ],
  [
    'the last one is marked as due after check-ins on six days in a row',
    6,
    false,
    'done done done done done done next',
    100,
  ],
  [
    'none is marked as done any more once the user has completed all seven',
    7,
    true,
    'open open open open open open prize',
    0,
  ],
  [
    'the first one is marked as due again on the day after the prize',
    14,
    false,
    'next open open open open open prize',
    0,
  ],
])(
  'in the row of seven daily check-ins that lead to a prize, %s',
  (_, streak, isCheckedIn, states, filled) => {
    const { steps, percent } = weekProgress(streak, isCheckedIn)
    expect([steps.join(' '), Math.round(percent)]).toEqual([states, filled])
  },
)

it.each([
  ['200', 200],
  ['150字', 150],
  [0, 100],
  ['很多', 100],
  [null, 100],
])(
  'the reward for checking in is 100 credits a day unless the service sends another number above 0: for %j, it is %i credits',
  (config_value, dailyCredits) =>
    expect(readRewards([{ config_key: 'daily_words', config_value }, { config_key: 'other' }])).toEqual({
      ...defaultRewards,
      dailyCredits,
    }),
)
