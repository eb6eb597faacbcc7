import { todayKey } from './block-rules'

interface Day {
  used: number
  /** What the service said last on this date. */
  told: number
  /** Minutes that a guardian has added for this day alone, where the service does not keep them. */
  extra: number
}
/** By the device's own date: a clock that is set to another day and back finds both as they were. */
export type Days = Record<string, Day>

const keptDays = 30
const newDay = (): Day => ({ used: 0, told: 0, extra: 0 })

/**
 * Seconds used on each day. The device counts every one of them, the service those it has heard of, also from other
 * devices. Whichever has seen more is right, so nothing is lost while the service cannot be reached, and nothing is
 * counted by both.
 */
export function createDayCount() {
  let days: Days = {}
  /** What this run of the app has counted today: the service's own count never falls below it. */
  let run = { date: '', seconds: 0 }

  function today(): Day {
    const date = todayKey()
    if (run.date !== date) run = { date, seconds: 0 }
    return (days[date] ??= newDay())
  }

  return {
    today,
    add(seconds: number) {
      today().used += seconds
      run.seconds += seconds
    },

    /** The service counts from the start again when its own day begins: then only what it never heard of stays. */
    hear(told: number) {
      const day = today()
      const own = told < day.told ? day.used - day.told : day.used
      day.used = Math.max(told, own, run.seconds)
      day.told = told
    },

    /** Takes over what the device has kept; a day that has gone on since stays as it is. */
    restore(kept: Days = {}, date = '', seconds = 0) {
      const all = date ? { ...kept, [date]: { ...newDay(), ...kept[date], used: seconds } } : kept
      for (const [key, day] of Object.entries(all))
        if ((days[key]?.used ?? -1) < day.used) days[key] = { ...day }
    },

    kept: (): Days => Object.fromEntries(Object.entries(days).slice(-keptDays)),
    forget() {
      days = {}
      run = { date: '', seconds: 0 }
    },
  }
}
