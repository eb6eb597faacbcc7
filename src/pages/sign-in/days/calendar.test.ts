import { expect, it } from 'vitest'
import { calendarDays, addMonths } from './calendar'

it.each([
  [
    'a February that begins on a Sunday and has exactly four weeks',
    { year: 2026, month: 2 },
    '2026-02-01',
    28,
    '2026-03-14',
  ],
  [
    'a month that begins on a Saturday and ends in the sixth week',
    { year: 2026, month: 8 },
    '2026-07-26',
    31,
    '2026-09-05',
  ],
  [
    'a January, which begins with some days of the year before',
    { year: 2027, month: 1 },
    '2026-12-27',
    31,
    '2027-02-06',
  ],
  ['the February of a leap year', { year: 2028, month: 2 }, '2028-01-30', 29, '2028-03-11'],
])('the calendar shows six whole weeks for every month, such as %s', (_, month, first, length, last) => {
  const days = calendarDays(month)
  const own = days.filter(({ isInMonth }) => isInMonth)
  expect([days.length, days[0].date, days.at(-1)!.date]).toEqual([42, first, last])
  expect(own.map(({ day }) => day)).toEqual(Array.from({ length }, (_, index) => index + 1))
})

it('in the calendar, going back from January or on from December changes the year', () => {
  expect(addMonths({ year: 2026, month: 1 }, -1)).toEqual({ year: 2025, month: 12 })
  expect(addMonths({ year: 2026, month: 12 }, 1)).toEqual({ year: 2027, month: 1 })
})
