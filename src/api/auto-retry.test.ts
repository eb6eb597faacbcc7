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

test('network failures are repeated until the call succeeds', async () => {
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
  ['a refusal', { message: '标题太长' }, 1],
  ['a marked failure', { message: 'timeout', isBackendError: true }, 1],
  ['a lasting network failure', { message: 'timeout' }, 3],
  ['the network form', { message: '!', isNetworkError: true }, 3],
])('%s is tried as often as it makes sense', async (_, failure, runs) => {
  const call = failing(failure, failure, failure, failure)
  const outcome = withAutoRetry(call).catch((error) => error)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await outcome).toBe(failure)
  expect(call).toHaveBeenCalledTimes(runs)
})

test('a key lets one run through at a time', async () => {
  let finish!: () => void
  const slow = () => new Promise<void>((resolve) => (finish = resolve))
  const run = () => withAutoRetry(slow, { dedupeKey: 'save' })

  const first = run()
  await expect(run()).rejects.toThrow('请勿重复提交')
  finish()
  await first

  // The first run's timer has ended with it and cannot free the second run's key.
  await vi.advanceTimersByTimeAsync(200_000)
  const second = run()
  await vi.advanceTimersByTimeAsync(299_999)
  await expect(run()).rejects.toThrow('请勿重复提交')

  // A run that hangs gives its key up, and coming back late it leaves the next run's key alone.
  const finishSecond = finish
  await vi.advanceTimersByTimeAsync(1)
  void run()
  finishSecond()
  await second
  await expect(run()).rejects.toThrow('请勿重复提交')
})
