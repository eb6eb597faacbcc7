import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { withAutoRetry } from './auto-retry'
import { networkText } from './failure-keywords'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const failing = (...failures: unknown[]) =>
  vi.fn(async () => {
    if (failures.length) throw failures.shift()
    return 'saved'
  })

test('a request is retried after network failures until it succeeds', async () => {
  const call = failing({ message: networkText }, new TypeError('x'))
  const onRetry = vi.fn()
  const saved = withAutoRetry(call, { retryDelay: 2000, onRetry })
  await vi.advanceTimersByTimeAsync(3999)
  expect(call).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(1)
  expect(await saved).toBe('saved')
  expect(onRetry.mock.calls).toEqual([
    [1, networkText],
    [2, 'x'],
  ])
})

test.each([
  ['a request that the service refuses is not sent again', { message: '标题太长' }, 1],
  [
    'a request whose error comes from the service is not sent again, even if the message says "timeout"',
    { message: 'timeout', isBackendError: true },
    1,
  ],
  ['a request that times out each time is sent three times', { message: 'timeout' }, 3],
  [
    'a request with an error marked as a network error is sent three times',
    { message: '!', isNetworkError: true },
    3,
  ],
])('automatic retry: %s', async (_, failure, runs) => {
  const call = failing(failure, failure, failure, failure)
  const outcome = withAutoRetry(call).catch((error) => error)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await outcome).toBe(failure)
  expect(call).toHaveBeenCalledTimes(runs)
})

test('a request cannot be repeated while it is still running, unless it has been running for five minutes', async () => {
  let finish!: () => void
  const slow = () => new Promise<void>((resolve) => (finish = resolve))
  const run = () => withAutoRetry(slow, { dedupeKey: 'save' })

  const first = run()
  await expect(run()).rejects.toThrow('请勿重复提交')
  finish()
  await first

  // A running request locks its `dedupeKey` for 300 seconds at most. The second request starts 200 seconds after the
  // first. Its lock must last for 300 seconds from its own start, not from the start of the first request.
  await vi.advanceTimersByTimeAsync(200_000)
  const second = run()
  await vi.advanceTimersByTimeAsync(299_999)
  await expect(run()).rejects.toThrow('请勿重复提交')

  // After 300 seconds, the lock of the second request ends, and a third request locks the key. When the second
  // request finishes, it must not remove the lock of the third.
  const finishSecond = finish
  await vi.advanceTimersByTimeAsync(1)
  void run()
  finishSecond()
  await second
  await expect(run()).rejects.toThrow('请勿重复提交')
})
