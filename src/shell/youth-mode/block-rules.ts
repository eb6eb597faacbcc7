import type { BlockReason, MinorModeState } from './state'

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** The device's own date, as YYYY-MM-DD. */
export function todayKey(): string {
  const now = new Date(Date.now())
  return [now.getFullYear(), twoDigits(now.getMonth() + 1), twoDigits(now.getDate())].join('-')
}

function minutesOf(time: string) {
  const [hours, minutes] = time.split(':').map((part) => parseInt(part, 10) || 0)
  return hours! * 60 + (minutes ?? 0)
}

/** From the first minute up to the last, which is free again; possibly across midnight. */
export function inRange(start: string, end: string): boolean {
  const [from, to] = [minutesOf(start), minutesOf(end)]
  const now = new Date(Date.now())
  const minute = now.getHours() * 60 + now.getMinutes()
  return from <= to ? minute >= from && minute < to : minute >= from || minute < to
}

type Allowance = Pick<MinorModeState, 'dailyLimit' | 'extraMinutes' | 'usedSeconds'>
/** -1 without a limit. */
export const secondsLeft = ({ dailyLimit, extraMinutes, usedSeconds }: Allowance) =>
  dailyLimit > 0 ? Math.max((dailyLimit + extraMinutes) * 60 - usedSeconds, 0) : -1

/** What the device's clock and the time used so far make of the guardian's settings. */
export function blockOf(state: MinorModeState) {
  const curfewActive = state.on && state.curfewEnabled && inRange(state.curfewStart, state.curfewEnd)
  const usedUp = state.on && secondsLeft(state) === 0
  const blockReason: BlockReason = curfewActive ? 'curfew' : usedUp ? 'limit' : ''
  return { curfewActive, blocked: blockReason !== '', blockReason }
}
