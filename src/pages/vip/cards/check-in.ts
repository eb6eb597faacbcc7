import type { SevenDaySignInDay, SignIn7DayStatus } from '@/api/records/daily-tasks'
import type { ApiReply } from '@/api/records/reply'
import { nestedReplyData, listOrEmpty } from '@/api/replies'
import type { DayStep } from '@/components/days-card.vue'

/** Returns the fields of the check-in state that a reply contains. Some replies do not contain all of them. */
export function stateChangesIn(reply: ApiReply): Partial<SignIn7DayStatus> {
  const { days, ...others } = nestedReplyData(reply)
  return { ...others, ...(days && { days: listOrEmpty(days) }) }
}

export const currentDayOf = ({ current_day, days }: SignIn7DayStatus) =>
  current_day || days.find(({ signed }) => !signed)?.day_index || 0

/** Returns the share of the week's days that are already checked in, in percent. */
export const progressOf = ({ days }: SignIn7DayStatus) =>
  Math.round((days.filter(({ signed }) => signed).length / (days.length || 7)) * 100)

export const rewardTexts = ({ reward_words = 0, reward_vip_days = 0 }: SevenDaySignInDay) => [
  ...(reward_words > 0 ? [`+${reward_words}字`] : []),
  ...(reward_vip_days > 0 ? [`+${reward_vip_days}天VIP`] : []),
]

export function stepsOf(state: SignIn7DayStatus): DayStep[] {
  const today = currentDayOf(state)
  return state.days.map((day) => ({
    day: day.day_index,
    state: day.signed ? 'done' : day.day_index === today ? 'next' : 'open',
    rewards: rewardTexts(day),
  }))
}
