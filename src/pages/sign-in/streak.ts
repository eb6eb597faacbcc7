import type { Rewards } from './rewards'

const daysPerWeek = 7
const daysPerMonth = 30

export const daysToMonthPrize = (streak: number) => Math.max(daysPerMonth - streak, 0)
/** The progress towards the reward for 30 days in a row, in percent. */
export const monthPrizePercent = (streak: number) => Math.min(streak / daysPerMonth, 1) * 100

export function streakMessage(streak: number, { weekVipDays, monthVipDays }: Rewards): string {
  const toWeek = daysPerWeek - (streak % daysPerWeek)
  const toMonth = daysPerMonth - streak
  if (!streak) return '开始连续签到，领取每日奖励'
  if (toWeek === daysPerWeek) return '恭喜！已获得7天奖励，继续加油！'
  if (toMonth <= 0) return '太棒了！连续签到30天+，保持下去！'
  if (toWeek <= toMonth) return `再签${toWeek}天获得${weekVipDays}天VIP奖励`
  return `再签${toMonth}天获得${monthVipDays}天VIP大奖`
}

export type StepState = 'done' | 'next' | 'prize' | 'open'

/** Returns how each day of the current week is shown. A new week begins after every seventh day in a row. */
export function weekProgress(streak: number, isCheckedInToday: boolean) {
  const done = streak % daysPerWeek
  const stateOf = (step: number): StepState => {
    if (step <= done) return 'done'
    if (step === done + 1 && !isCheckedInToday) return 'next'
    return step === daysPerWeek ? 'prize' : 'open'
  }
  return {
    steps: Array.from({ length: daysPerWeek }, (_, index) => stateOf(index + 1)),
    /** How much of the line from the first to the seventh day is filled, in percent. */
    percent: (done / (daysPerWeek - 1)) * 100,
  }
}
