export interface CallDeadline {
  /** The day of the deadline, such as `2025-06-30`. */
  date: string
  /**
   * The time of the deadline, such as `18:00`. Empty if only a day is given: texts can then be submitted until the
   * end of that day.
   */
  clock: string
  /** The deadline in milliseconds since 1970. */
  timestamp: number
  /** The value for the `datetime` attribute of a `time` element. It has a time zone if the deadline has a time. */
  iso: string
  /** The deadline as text. A time is shown with its time zone, because readers may live in another one. */
  label: string
}

/**
 * Reads the deadline of a call for submissions, in Beijing time. Returns undefined if the value is not a date, or if
 * that date does not exist.
 */
export function writingCallDate(value: unknown): CallDeadline | undefined {
  const [, date, clock = '', seconds = '00'] =
    /^(\d{4}-\d{2}-\d{2})(?:[ T](\d{2}:\d{2})(?::(\d{2}))?)?$/.exec(String(value ?? '').trim()) ?? []
  if (!date) return undefined
  const moment = `${date}T${clock ? `${clock}:${seconds}` : '23:59:59'}+08:00`
  const timestamp = Date.parse(moment)
  if (Number.isNaN(timestamp)) return undefined
  // Rejects 30 February and 24:00, which `Date.parse` turns into a time on a later day.
  const inBeijing = new Date(timestamp + 8 * 3_600_000).toISOString()
  if (!inBeijing.startsWith(date)) return undefined
  return {
    date,
    clock,
    timestamp,
    iso: clock ? moment : date,
    label: clock ? `${date} ${clock}（北京时间）` : date,
  }
}
