import { todayKey } from './block-rules'

interface Day {
  /** The seconds for which the app was used on this day. */
  used: number
  /** The seconds that the service has last reported for this day. */
  told: number
  /**
   * Minutes that a guardian has added for this day while youth mode used the settings on the device. If the service
   * adds minutes, it sends a higher daily limit instead.
   */
  extra: number
}
/**
 * The time used on each date. Every date has a count of its own, so that no time is lost or counted on the wrong day
 * if the clock is set to another day and back.
 */
export type UsedTimeByDate = Record<string, Day>

const maxStoredDays = 30
const newDay = (): Day => ({ used: 0, told: 0, extra: 0 })

/**
 * Counts the seconds for which the app is used on each day. The service counts them as well: it includes other
 * devices, but misses the time without a connection. The higher of the two counts is used. Their sum would contain
 * most seconds twice.
 */
export function createUsedTime() {
  let days: UsedTimeByDate = {}
  /**
   * The seconds for which the app was used today since its last start. Today's used time never becomes lower than
   * this, even if the service reports less.
   */
  let sinceStart = { date: '', seconds: 0 }

  function today(): Day {
    const date = todayKey()
    if (sinceStart.date !== date) sinceStart = { date, seconds: 0 }
    return (days[date] ??= newDay())
  }

  return {
    today,
    addSeconds(seconds: number) {
      today().used += seconds
      sinceStart.seconds += seconds
    },

    /**
     * Updates today's used time with `told`, the seconds that the service has counted today.
     *
     * Midnight may come later for the service than for this device. Until then, `told` still contains yesterday's
     * seconds. When `told` becomes lower, the service has begun the new day, and yesterday's seconds are subtracted.
     */
    applyServiceCount(told: number) {
      const day = today()
      const deviceSeconds = told < day.told ? day.used - day.told : day.used
      day.used = Math.max(told, deviceSeconds, sinceStart.seconds)
      day.told = told
    },

    /**
     * Loads the used time of each day from the device. If the app has already counted more seconds for a day than are
     * stored, this day is left as it is.
     */
    restore(stored: UsedTimeByDate = {}, todayDate = '', todaySeconds = 0) {
      const all = todayDate
        ? { ...stored, [todayDate]: { ...newDay(), ...stored[todayDate], used: todaySeconds } }
        : stored
      for (const [key, day] of Object.entries(all))
        if ((days[key]?.used ?? -1) < day.used) days[key] = { ...day }
    },

    recentDays: (): UsedTimeByDate => Object.fromEntries(Object.entries(days).slice(-maxStoredDays)),
    clear() {
      days = {}
      sinceStart = { date: '', seconds: 0 }
    },
  }
}
