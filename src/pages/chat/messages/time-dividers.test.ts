import { computed } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { setAppVisible } from '@/platform/pages'
import { groupMessagesByTime } from './time-dividers'

const now = new Date(2026, 11, 20, 12, 0).getTime()
beforeEach(() => void vi.useFakeTimers({ now }))
afterEach(() => void vi.useRealTimers())

const minute = 60_000
const at = (created_at: string | number, content = '灯') => ({
  id: 1,
  type: 'text' as const,
  content,
  created_at,
})
const dividers = (...messages: ReturnType<typeof at>[]) =>
  groupMessagesByTime(messages).map(({ dividerText }) => dividerText)

it('a message after a pause of more than five minutes gets a divider with its time', () => {
  const start = new Date(2026, 11, 20, 9, 5).getTime()
  expect(
    dividers(at(start), at(start + 5 * minute), at(start + 10 * minute + 1), at(start / 1000 + 840)),
  ).toEqual(['09:05', '', '09:15', ''])
})

it('the time divider above an older message includes the date, and a blank message is not shown', () =>
  expect(dividers(at('2026-03-05 08:07:00'), at('2026-03-05 08:30:00', ' '), at('昨天'))).toEqual([
    '3月5日 08:07',
    '12:00',
  ]))

it("the time divider above yesterday's message includes the date when the user returns to the app", () => {
  const dividerTexts = computed(() => dividers(at(now)))
  expect(dividerTexts.value).toEqual(['12:00'])
  setAppVisible(false)
  vi.setSystemTime(now + 24 * 60 * minute)
  setAppVisible(true)
  expect(dividerTexts.value).toEqual(['12月20日 12:00'])
})
