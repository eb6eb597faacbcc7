import { formatDate } from '@/shell/formatters'

export interface Month {
  year: number
  /** From 1 to 12, unlike the months of `Date`. */
  month: number
}

const monthOf = (date: Date): Month => ({ year: date.getFullYear(), month: date.getMonth() + 1 })
export const thisMonth = () => monthOf(new Date())
export const addMonths = ({ year, month }: Month, count: number) =>
  monthOf(new Date(year, month - 1 + count, 1))

const dayCount = 42

/**
 * Returns the days that the calendar shows for a month: six weeks, from the Sunday on or before the first of the
 * month.
 */
export function calendarDays({ year, month }: Month) {
  const daysBefore = new Date(year, month - 1, 1).getDay()
  return Array.from({ length: dayCount }, (_, index) => {
    const date = new Date(year, month - 1, index + 1 - daysBefore)
    return { day: date.getDate(), date: formatDate(date), isInMonth: date.getMonth() === month - 1 }
  })
}
