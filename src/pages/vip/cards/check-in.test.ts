import { expect, it } from 'vitest'
import { progressOf, rewardTexts, stateChangesIn, currentDayOf } from './check-in'

const days = [true, true, true, false, false, false, false].map((signed, index) => ({
  day_index: index + 1,
  signed,
}))
const state = { today_signed: false, continuous_days: 3, current_day: 0, days }

it('the state of the daily check-in is read from a reply, however deep the reply nests it in `data`', () => {
  for (const reply of [state, { data: state }, { code: 200, data: { data: state } }])
    expect(stateChangesIn(reply)).toEqual(state)
})

it('the check-in card shows the progress of the week in percent, the day to check in next, and the rewards of a day', () => {
  expect([currentDayOf(state), progressOf(state)]).toEqual([4, 43])
  expect([currentDayOf({ ...state, current_day: 2 }), progressOf({ ...state, days: [] })]).toEqual([2, 0])
  expect(rewardTexts({ ...days[0], reward_words: 100, reward_vip_days: 1 })).toEqual(['+100字', '+1天VIP'])
})
