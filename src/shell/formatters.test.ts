import { computed } from 'vue'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { setAppVisible } from '@/platform/pages'
import {
  formatCountShort,
  formatCountWan,
  formatDate,
  formatDateTimeShort,
  formatRelativeDate,
  formatRelativeSlashDate,
  formatRelativeMonthDay,
  formatRelativeTime,
  plainTextExcerpt,
  toEpochSeconds,
} from './formatters'

const now = new Date(2026, 2, 15, 12, 0, 30)
const nowSeconds = now.getTime() / 1000

beforeEach(() => void vi.useFakeTimers({ now }))
afterEach(() => void vi.useRealTimers())

it.each([
  [nowSeconds, nowSeconds],
  [nowSeconds * 1000 + 999, nowSeconds],
  [String(nowSeconds), nowSeconds],
  ['2026-03-15 12:00:30', nowSeconds],
  [now, nowSeconds],
  [null, 0],
  ['', 0],
  ['昨天', 0],
])('`toEpochSeconds` converts %j to %s', (value, seconds) => expect(toEpochSeconds(value)).toBe(seconds))

const day = 86_400
describe.each([
  ['in the future', 'is shown as 刚刚 (just now)', -600, '刚刚', '刚刚', '刚刚'],
  ['59 seconds ago', 'is shown as 刚刚 (just now)', 59, '刚刚', '刚刚', '刚刚'],
  ['a minute ago', 'is shown as 1分钟前 (a minute ago)', 60, '1分钟前', '1分钟前', '1分钟前'],
  [
    'just under a day ago',
    'is shown as 23小时前 (23 hours ago)',
    day - 1,
    '23小时前',
    '23小时前',
    '23小时前',
  ],
  ['three days ago', 'is shown as 3天前 (three days ago)', 3 * day, '3天前', '3天前', '3天前'],
  [
    'ten days ago',
    'is shown as 1周前 (a week ago), 2026-03-05 or 3月5日, depending on the format',
    10 * day,
    '1周前',
    '2026-03-05',
    '3月5日',
  ],
  [
    'forty days ago',
    'is shown as 2026-02-03 or 2月3日, depending on the format',
    40 * day,
    '2026-02-03',
    '2026-02-03',
    '2月3日',
  ],
])('a time %s', (_, result, age, time, date, monthDay) => {
  it(result, () => {
    const value = nowSeconds - age
    expect([formatRelativeTime(value), formatRelativeDate(value), formatRelativeMonthDay(value)]).toEqual([
      time,
      date,
      monthDay,
    ])
  })
})

it('the time 刚刚 (just now) on the screen becomes 1天前 when the user returns to the app on the next day', () => {
  const text = computed(() => formatRelativeTime(nowSeconds))
  expect(text.value).toBe('刚刚')
  setAppVisible(false)
  vi.setSystemTime(now.getTime() + day * 1000)
  setAppVisible(true)
  expect(text.value).toBe('1天前')
})

it('long lists of times are not rendered again when the user has only been in another app for some seconds', () => {
  const render = vi.fn(() => formatRelativeTime(nowSeconds))
  const text = computed(render)
  function switchApps(ms: number) {
    setAppVisible(false)
    vi.advanceTimersByTime(ms)
    setAppVisible(true)
    return text.value
  }
  switchApps(0)
  render.mockClear()
  expect(switchApps(10_000)).toBe('刚刚')
  expect(render).not.toHaveBeenCalled()
  expect(switchApps(60_000)).toBe('1分钟前')
})

it('a day is shown as "3天前" within a week, and as "2026/3/5" after that', () => {
  expect([3, 10].map((days) => formatRelativeSlashDate(nowSeconds - days * day))).toEqual([
    '3天前',
    '2026/3/5',
  ])
})

it.each([
  [
    'shows a time in seconds since 1970 as date, hour and minute',
    new Date(2026, 2, 5, 8, 7).getTime() / 1000,
    '2026-03-05 08:07',
  ],
  [
    'shows a time in milliseconds since 1970 as date, hour and minute, even if it is sent as text',
    String(new Date(2026, 2, 5, 8, 7).getTime()),
    '2026-03-05 08:07',
  ],
  [
    'shows nothing for a date that is written out, because it accepts only seconds and milliseconds',
    '2026-03-05 08:07:00',
    '',
  ],
  ['shows nothing for the time 0, which means that the time is unknown', 0, ''],
])('`formatDateTimeShort` %s', (_, value, text) => expect(formatDateTimeShort(value)).toBe(text))

it('all date formats show nothing for a text that is not a date', () => {
  for (const format of [
    formatRelativeTime,
    formatRelativeDate,
    formatRelativeSlashDate,
    formatRelativeMonthDay,
    formatDate,
  ])
    expect(format('无')).toBe('')
})

it('`formatDate` accepts a pattern such as YYYY/MM/DD HH:mm:ss', () => {
  expect(formatDate(new Date(2026, 0, 2, 3, 4, 5), 'YYYY/MM/DD HH:mm:ss')).toBe('2026/01/02 03:04:05')
})

it.each([
  [9999, '9999'],
  [10_000, '1.0万'],
  ['126000', '12.6万'],
  ['很多', '0'],
])('`formatCountWan` turns %j into "%s"', (value, text) => expect(formatCountWan(value)).toBe(text))

it.each([
  [999, '999'],
  ['1000', '1.0k'],
  [9999, '10.0k'],
  [12_000, '1.2w'],
  [undefined, '0'],
])('`formatCountShort` turns %j into "%s"', (value, text) => expect(formatCountShort(value)).toBe(text))

it('an excerpt of HTML is a single line of text and does not end with half an emoji', () => {
  expect(plainTextExcerpt('<p class="a">江面&nbsp;&nbsp;起雾\n\n<b>了</b></p>')).toBe('江面 起雾 了')
  expect(plainTextExcerpt('<p>&ldquo;雨&#x201D;&amp;雪&nosuch;</p>&lt;b&gt;&amp;lt;')).toBe(
    '“雨”&雪&nosuch;<b>&lt;',
  )
  expect(plainTextExcerpt('写🖋️作', 2)).toBe('写🖋')
  expect(plainTextExcerpt(null)).toBe('')
})
