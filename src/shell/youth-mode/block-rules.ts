import type { BlockReason, YouthModeState } from './state'

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Returns today's date as YYYY-MM-DD, by the clock of the device. */
export function todayKey(): string {
  const now = new Date(Date.now())
  return [now.getFullYear(), twoDigits(now.getMonth() + 1), twoDigits(now.getDate())].join('-')
}

function minutesOf(time: string) {
  const [hours, minutes] = time.split(':').map((part) => parseInt(part, 10) || 0)
  return hours! * 60 + (minutes ?? 0)
}

/**
 * Whether the current time is between `start` and `end`, such as 22:00 and 06:00. The minute of `end` no longer
 * counts.
 */
export function inRange(start: string, end: string): boolean {
  const [from, to] = [minutesOf(start), minutesOf(end)]
  const now = new Date(Date.now())
  const minute = now.getHours() * 60 + now.getMinutes()
  return from <= to ? minute >= from && minute < to : minute >= from || minute < to
}

type Allowance = Pick<YouthModeState, 'dailyLimit' | 'extraMinutes' | 'usedSeconds'>
/** Returns how long the app can still be used today, or -1 if there is no limit. */
export const secondsLeft = ({ dailyLimit, extraMinutes, usedSeconds }: Allowance) =>
  dailyLimit > 0 ? Math.max((dailyLimit + extraMinutes) * 60 - usedSeconds, 0) : -1

/**
 * Returns whether the app has to be blocked now, and why: because of the rest hours, or because the time for today is
 * used up.
 */
export function currentBlock(state: YouthModeState) {
  const curfewActive = state.on && state.curfewEnabled && inRange(state.curfewStart, state.curfewEnd)
  const usedUp = state.on && secondsLeft(state) === 0
  const blockReason: BlockReason = curfewActive ? 'curfew' : usedUp ? 'limit' : ''
  return { curfewActive, blocked: blockReason !== '', blockReason }
}
