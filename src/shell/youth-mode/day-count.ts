import { todayKey } from './block-rules'

interface Day {
  used: number
  /** The seconds that were used on this day, as the service reported them last. */
  told: number
  /**
   * Minutes that a guardian has added for this day only. Minutes added on the service are part of its daily limit
   * instead.
   */
  extra: number
}
/**
 * The time used on each date. Every date has a count of its own, so that no time is lost or counted on the wrong day
 * if the clock is set to another day and back.
 */
export type Days = Record<string, Day>

const maxStoredDays = 30
const newDay = (): Day => ({ used: 0, told: 0, extra: 0 })

/**
 * Counts the seconds that the app is used on each day. The service counts them as well: it includes other devices,
 * but misses the time during which it could not be reached. The higher of the two counts is used, so that no time is
 * lost or counted twice.
 */
export function createDayCount() {
  let days: Days = {}
  /**
   * The seconds counted today since the app was started. Today's used time never becomes lower than this, even if the
   * service reports less.
   */
  let sinceStart = { date: '', seconds: 0 }

  function today(): Day {
    const date = todayKey()
    if (sinceStart.date !== date) sinceStart = { date, seconds: 0 }
    return (days[date] ??= newDay())
  }

  return {
    today,
    add(seconds: number) {
      today().used += seconds
      sinceStart.seconds += seconds
    },

    /**
     * Compares today's count with that of the service, whose day may begin later than on this device. If the service
     * reports less than before, its new day has begun. The seconds that it reported before belong to the old day, so
     * they are subtracted.
     */
    applyServiceCount(told: number) {
      const day = today()
      const own = told < day.told ? day.used - day.told : day.used
      day.used = Math.max(told, own, sinceStart.seconds)
      day.told = told
    },

    /**
     * Loads the days that are stored on the device. If the count in memory is higher for a day, that count is kept.
     */
    restore(stored: Days = {}, date = '', seconds = 0) {
      const all = date ? { ...stored, [date]: { ...newDay(), ...stored[date], used: seconds } } : stored
      for (const [key, day] of Object.entries(all))
        if ((days[key]?.used ?? -1) < day.used) days[key] = { ...day }
    },

    recentDays: (): Days => Object.fromEntries(Object.entries(days).slice(-maxStoredDays)),
    clear() {
      days = {}
      sinceStart = { date: '', seconds: 0 }
    },
  }
}
