/** Formats a time as the service does: in Chinese time, such as `2026-01-31 18:00:00`. */
export const timeText = (time = Date.now()) =>
  new Date(time + 8 * 3600_000).toISOString().slice(0, 19).replace('T', ' ')

export const hoursAgo = (hours: number) => timeText(Date.now() - hours * 3600_000)
export const daysAgo = (days: number) => hoursAgo(days * 24)
