import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createAppLifecycle } from './app-lifecycle'
import { AppUpdater } from './app-updater'
import { minorMode } from './minor-mode'
import { unreadPoller } from './unread-poller'

const minute = 60_000
let app: ReturnType<typeof createAppLifecycle>
const checks = vi.spyOn(AppUpdater, 'checkUpdate')

beforeEach(() => {
  vi.useFakeTimers()
  checks.mockReset().mockResolvedValue(undefined)
  for (const name of ['install', 'init', 'onShow', 'pauseHeartbeat'] as const)
    vi.spyOn(minorMode, name).mockImplementation((async () => {}) as never)
  for (const name of ['start', 'refresh', 'stop'] as const)
    vi.spyOn(unreadPoller, name).mockReturnValue(undefined)
  app = createAppLifecycle()
})
afterEach(() => {
  app.teardown()
  vi.useRealTimers()
})

it('checks for updates once at launch, then every half hour', async () => {
  app.onLaunch()
  app.onShow()
  await vi.advanceTimersByTimeAsync(1999)
  expect(checks).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(checks).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(30 * minute)
  expect(checks).toHaveBeenCalledTimes(2)
})

it.each([
  [20, 0],
  [31, 1],
])('coming back %i minutes after the last check brings %i', async (minutes, expected) => {
  app.onLaunch()
  await vi.advanceTimersByTimeAsync(2000)
  checks.mockClear()
  // Timers stand still while a phone keeps the app in the background.
  vi.setSystemTime(Date.now() + minutes * minute)
  app.onShow()
  await vi.advanceTimersByTimeAsync(2000)
  expect(checks).toHaveBeenCalledTimes(expected)
})

it('does not begin a check while one still runs', async () => {
  checks.mockReturnValue(new Promise(() => {}))
  app.onLaunch()
  await vi.advanceTimersByTimeAsync(90 * minute)
  app.onShow()
  await vi.advanceTimersByTimeAsync(2000)
  expect(checks).toHaveBeenCalledOnce()
})
