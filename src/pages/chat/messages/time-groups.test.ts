import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { groupMessagesByTime } from './time-groups'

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
  groupMessagesByTime(messages).map(({ divider }) => divider)

it('divides messages by the pauses between them', () => {
  const start = new Date(2026, 11, 20, 9, 5).getTime()
  expect(
    dividers(at(start), at(start + 5 * minute), at(start + 10 * minute + 1), at(start / 1000 + 840)),
  ).toEqual(['09:05', '', '09:15', ''])
})

it('names the day of what is older, and leaves out what says nothing', () =>
  expect(dividers(at('2026-03-05 08:07:00'), at('2026-03-05 08:30:00', ' '), at('昨天'))).toEqual([
    '3月5日 08:07',
    '12:00',
  ]))
