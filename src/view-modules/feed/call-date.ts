export interface CallDate {
  /** `2025-06-30` */
  date: string
  /** `18:00`; empty for a whole day, which ends with its last second. */
  clock: string
  /** Milliseconds. */
  timestamp: number
  /** For machines: with its time zone where there is a time. */
  iso: string
  /** For people anywhere: says whose time it is. */
  label: string
}

/** Reads the deadline of a call, in Beijing time. Undefined for what is no date, or one that does not exist. */
export function writingCallDate(value: unknown): CallDate | undefined {
  const [, date, clock = '', seconds = '00'] =
    /^(\d{4}-\d{2}-\d{2})(?:[ T](\d{2}:\d{2})(?::(\d{2}))?)?$/.exec(String(value ?? '').trim()) ?? []
  if (!date) return undefined
  const moment = `${date}T${clock ? `${clock}:${seconds}` : '23:59:59'}+08:00`
  const timestamp = Date.parse(moment)
  if (Number.isNaN(timestamp)) return undefined
  // 30 February and 24:00 would roll over into another day.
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
