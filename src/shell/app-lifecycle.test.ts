import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createAppLifecycle } from './app-lifecycle'
import { AppUpdater } from './app-updater'
import { minorMode } from './youth-mode/youth-mode'
import { unreadPoller } from './unread-poller'

const minute = 60_000
let app: ReturnType<typeof createAppLifecycle>
const checks = vi.spyOn(AppUpdater, 'checkUpdate')

beforeEach(() => {
  vi.useFakeTimers()
  checks.mockReset().mockResolvedValue(undefined)
  for (const name of ['startListening', 'loadSettings', 'onShow', 'pauseHeartbeat'] as const)
    vi.spyOn(minorMode, name).mockImplementation((async () => {}) as never)
  for (const name of ['start', 'refresh', 'stop'] as const)
    vi.spyOn(unreadPoller, name).mockReturnValue(undefined)
  app = createAppLifecycle()
})
afterEach(() => {
  app.teardown()
  vi.useRealTimers()
})

it('the app checks for updates once at launch, then every half hour', async () => {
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
])(
  'returning to the app %i minutes after the last update check starts %i new checks',
  async (minutes, expected) => {
    app.onLaunch()
    await vi.advanceTimersByTimeAsync(2000)
    checks.mockClear()
    // Phones stop timers while the app is in the background, so only the clock moves on.
    vi.setSystemTime(Date.now() + minutes * minute)
    app.onShow()
    await vi.advanceTimersByTimeAsync(2000)
    expect(checks).toHaveBeenCalledTimes(expected)
  },
)

it('no update check starts while another one is running', async () => {
  checks.mockReturnValue(new Promise(() => {}))
  app.onLaunch()
  await vi.advanceTimersByTimeAsync(90 * minute)
  app.onShow()
  await vi.advanceTimersByTimeAsync(2000)
  expect(checks).toHaveBeenCalledOnce()
})
