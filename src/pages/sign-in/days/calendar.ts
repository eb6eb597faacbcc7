import { formatDate } from '@/shell/formatters'

export interface Month {
  year: number
  /** 1 to 12. */
  month: number
}

const monthOf = (date: Date): Month => ({ year: date.getFullYear(), month: date.getMonth() + 1 })
export const thisMonth = () => monthOf(new Date())
export const monthAfter = ({ year, month }: Month, count: number) =>
  monthOf(new Date(year, month - 1 + count, 1))

const shownDays = 42

/** Six weeks from the Sunday on or before the first of the month. */
export function daysAround({ year, month }: Month) {
  const before = new Date(year, month - 1, 1).getDay()
  return Array.from({ length: shownDays }, (_, index) => {
    const date = new Date(year, month - 1, index + 1 - before)
    return { day: date.getDate(), date: formatDate(date), isInMonth: date.getMonth() === month - 1 }
  })
}
