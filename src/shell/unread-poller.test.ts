import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { emitAppEvent, listenAppEvent } from '@/platform/events'
import { request, type HttpReply } from '@/platform/http'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { unreadPoller } from './unread-poller'

vi.mock('@/platform/http', () => ({ request: vi.fn() }))

const ask = vi.mocked(request)
const updates = vi.fn()
let stopListening: () => void

const answer = (count: unknown, code: unknown = 200): HttpReply => ({
  status: 200,
  headers: {},
  data: { code, data: { unread_count: count } },
})

/** Advances the clock and returns how many polls were sent meanwhile. */
async function pollsWithin(milliseconds: number) {
  const before = ask.mock.calls.length
  await vi.advanceTimersByTimeAsync(milliseconds)
  return ask.mock.calls.length - before
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  setStorage('token', 'secret')
  emitAppEvent('user:logout')
  ask.mockReset().mockResolvedValue(answer(0))
  updates.mockReset()
  stopListening = listenAppEvent('globalUnreadCountUpdate', updates)
})
afterEach(() => {
  unreadPoller.stop()
  stopListening()
  vi.useRealTimers()
})

it('a new number of unread messages is shown and stored, and the app asks for it again after a second', async () => {
  ask.mockResolvedValueOnce(answer(5)).mockResolvedValue(answer('2', '200'))
  unreadPoller.start()
  await vi.advanceTimersByTimeAsync(0)
  expect(updates).toHaveBeenLastCalledWith({ count: 5, prevCount: 0, hasNew: true })
  expect(ask.mock.lastCall![0].headers).toEqual({ Authorization: 'Bearer secret' })
  expect(await pollsWithin(999)).toBe(0)
  expect(await pollsWithin(1)).toBe(1)
  expect(updates).toHaveBeenLastCalledWith({ count: 2, prevCount: 5, hasNew: false })
  expect(getStorage('unreadCount')).toBe('2')
  expect(unreadPoller.getCachedCount()).toBe(2)
  removeStorage('unreadCount')
  expect(unreadPoller.getCachedCount()).toBe(0)
})

it.each([
  [
    'polls for unread messages become less frequent while nothing changes',
    () => ask.mockResolvedValue(answer(0)),
    [3000, 5000, 7000, 9000],
  ],
  [
    'polls for unread messages become less frequent while the network fails',
    () => ask.mockRejectedValue(new Error('timeout')),
    [3000, 5000, 7000, 9000],
  ],
  [
    'polls for unread messages become less frequent while a gateway replies instead of the service',
    () => ask.mockResolvedValue({ status: 502, headers: {}, data: '<h1>502 Bad Gateway</h1>' }),
    [3000, 5000, 7000, 9000],
  ],
  [
    'if the service refuses to send the number of unread messages, the app goes on asking for it once a second',
    () => ask.mockResolvedValue(answer(9, 500)),
    [1000, 1000, 1000, 1000],
  ],
])('%s', async (_, prepare, waits) => {
  prepare()
  unreadPoller.start()
  await vi.advanceTimersByTimeAsync(0)
  for (const wait of waits) {
    expect(await pollsWithin(wait - 1)).toBe(0)
    expect(await pollsWithin(1)).toBe(1)
  }
  expect(updates).not.toHaveBeenCalled()
})

it('the app polls for unread messages at least every half minute, and at once when `refresh` is called', async () => {
  unreadPoller.start()
  await vi.advanceTimersByTimeAsync(300_000)
  expect(await pollsWithin(60_000)).toBe(2)
  ask.mockClear()
  unreadPoller.refresh()
  expect(ask).toHaveBeenCalledOnce()
  expect(await pollsWithin(3000)).toBe(1)
})

it('the app polls for unread messages only while a user is logged in', async () => {
  removeStorage('token')
  unreadPoller.start()
  expect(await pollsWithin(5000)).toBe(0)
  setStorage('token', 'a')
  unreadPoller.refresh()
  expect(ask).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(0)
  removeStorage('token')
  expect(await pollsWithin(60_000)).toBe(0)
})

it('when another user logs in, the number of unread messages is shown again, even if both users have the same number', async () => {
  ask.mockResolvedValue(answer(3))
  unreadPoller.start()
  await vi.advanceTimersByTimeAsync(0)
  emitAppEvent('user:logout')
  unreadPoller.stop()
  unreadPoller.start()
  await vi.advanceTimersByTimeAsync(0)
  expect(updates.mock.calls).toEqual(Array(2).fill([{ count: 3, prevCount: 0, hasNew: true }]))
})

it('the number of unread messages is removed when the login expires, and loaded again after the next login', async () => {
  ask.mockResolvedValue(answer(3))
  unreadPoller.start()
  await vi.advanceTimersByTimeAsync(0)
  removeStorage('token')
  emitAppEvent('loginExpired')
  expect(updates).toHaveBeenLastCalledWith({ count: 0 })
  expect(unreadPoller.getCachedCount()).toBe(0)
  expect(await pollsWithin(60_000)).toBe(0)

  setStorage('token', 'next')
  emitAppEvent('loginSuccess')
  await vi.advanceTimersByTimeAsync(0)
  expect(updates).toHaveBeenLastCalledWith({ count: 3, prevCount: 0, hasNew: true })
})

it('a late number of unread messages is ignored if the app has asked for a newer one or stopped polling', async () => {
  const waiting: ((reply: HttpReply) => void)[] = []
  ask.mockImplementation(() => new Promise((resolve) => waiting.push(resolve)))
  unreadPoller.start()
  unreadPoller.refresh()
  expect(waiting).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(2000)
  unreadPoller.refresh()
  waiting[1]!(answer(1))
  waiting[0]!(answer(7))
  await vi.advanceTimersByTimeAsync(1000)
  expect(updates.mock.calls).toEqual([[{ count: 1, prevCount: 0, hasNew: true }]])
  unreadPoller.stop()
  waiting[2]!(answer(8))
  expect(await pollsWithin(60_000)).toBe(0)
  expect(updates).toHaveBeenCalledOnce()
})

it('messages that were just read do not count as unread again while the app is still telling the service about them', async () => {
  ask.mockResolvedValueOnce(answer(3))
  unreadPoller.start()
  await vi.advanceTimersByTimeAsync(0)
  let answerOld!: (reply: HttpReply) => void
  ask.mockReturnValueOnce(new Promise((resolve) => (answerOld = resolve)))
  await vi.advanceTimersByTimeAsync(1000)

  let tell!: () => void
  void unreadPoller.noteRead(1, new Promise<void>((resolve) => (tell = resolve)))
  expect(updates).toHaveBeenLastCalledWith({ count: 2, prevCount: 3, hasNew: false })
  answerOld(answer(3))
  unreadPoller.refresh()
  expect(await pollsWithin(60_000)).toBe(0)
  expect(unreadPoller.getCachedCount()).toBe(2)

  ask.mockResolvedValue(answer(2))
  tell()
  expect(await pollsWithin(0)).toBe(1)
  expect(updates).toHaveBeenCalledTimes(2)

  await unreadPoller.noteRead(Infinity, Promise.reject(new Error('lost')))
  expect(updates).toHaveBeenCalledWith({ count: 0, prevCount: 2, hasNew: false })
  expect(updates).toHaveBeenLastCalledWith({ count: 2, prevCount: 0, hasNew: true })
})
