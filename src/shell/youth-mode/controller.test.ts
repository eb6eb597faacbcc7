import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import type { ApiReply } from '@/api/records/reply'
import { inRange } from './block-rules'
import { createYouthModeController } from './controller'
import { initialState } from './state'

const minute = 60_000
const request = vi.fn<(method: string, action: string, body?: any) => Promise<ApiReply>>()
const toast = vi.fn()
const enforceRouteNow = vi.fn()

const status = (data: object = {}): ApiReply => ({
  code: 200,
  data: { on: true, curfew_enabled: 0, ...data },
})
const refusal: ApiReply = { code: 500, msg: 'HTTP 500', data: null }
const at = (time: string) => vi.setSystemTime(new Date(time))
const pass = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * minute)

/** Starts youth mode as the app does. Settings that the test needs on the device have to be stored before. */
async function start() {
  const mode = createYouthModeController({ state: initialState(), request, toast, enforceRouteNow })
  const loaded = mode.loadSettings()
  await mode.onShow()
  await loaded
  return mode
}

/** Delays the reply to the next request. The returned function sends the reply that is passed to it. */
function answerLater() {
  let answer!: (reply: ApiReply) => void
  request.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)))
  return (reply: ApiReply) => answer(reply)
}

/**
 * Replaces the service. Like the real one, it adds up the seconds of use that the app reports. It ignores these
 * reports while `hears` is false, and replies with an error while `answers` is false.
 */
function countingService(used = 0, more: object = {}) {
  const service = { used, answers: true, hears: true }
  request.mockImplementation(async (_method, _action, body) => {
    if (service.hears) service.used += body?.seconds ?? 0
    return service.answers ? status({ used_seconds: service.used, ...more }) : refusal
  })
  return service
}

beforeEach(() => {
  vi.useFakeTimers()
  at('2025-12-23T10:00:00')
  localStorage.clear()
  setStorage('token', 'secret')
  setStorage('user', { id: 1 })
  request.mockReset().mockResolvedValue(status())
  toast.mockReset()
  enforceRouteNow.mockReset()
})
afterEach(() => vi.useRealTimers())

describe('rest hours', () => {
  it.each([
    [
      'from 22:00 to 06:00 apply overnight, and end at 06:00 sharp',
      '22:00',
      '06:00',
      { '21:59': false, '22:00': true, '00:00': true, '05:59': true, '06:00': false },
    ],
    [
      'from 08:00 to 12:00 apply in the morning, and end at 12:00 sharp',
      '08:00',
      '12:00',
      { '07:59': false, '08:00': true, '11:59': true, '12:00': false },
    ],
    [
      'that begin and end at the same time never apply',
      '22:00',
      '22:00',
      { '21:59': false, '22:00': false, '22:01': false },
    ],
    [
      'without an end apply until midnight',
      '22',
      '',
      { '21:59': false, '22:00': true, '23:59': true, '00:00': false },
    ],
  ])('%s', (_, start, end, expected) => {
    const blocks = (time: string) => at(`2025-12-23T${time}:00`) && inRange(start, end)
    const times = Object.keys(expected)
    expect(Object.fromEntries(times.map((time) => [time, blocks(time)]))).toEqual(expected)
  })

  it('begin and end while the app is open, and are announced once a night', async () => {
    at('2025-12-23T21:58:40')
    request.mockResolvedValue(status({ curfew_enabled: 1, daily_limit: 0 }))
    const { state, ...mode } = await start()
    await pass(1)
    expect(state.blocked).toBe(false)
    await pass(0.5)
    expect(state).toMatchObject({ blocked: true, blockReason: 'curfew', curfewActive: true })
    await mode.onShow()
    expect(toast.mock.calls).toEqual([['现在是休息时段（22:00 至次日 06:00），请明天再来']])
    at('2025-12-24T05:59:50')
    await pass(0.1)
    expect(state.blocked).toBe(true)
    await pass(1)
    expect(state.blocked).toBe(false)
  })
})

describe('the time spent in the app in youth mode', () => {
  it.each([
    ['does not block the app half a minute before a daily limit of 30 minutes', 30],
    ['does not block the app half a minute before a daily limit of 24 hours', 1440],
    ['is not limited if the daily limit is set to 0', 0],
  ])('%s', async (_, daily_limit) => {
    at('2025-12-23T00:00:00')
    const service = countingService(0, { daily_limit })
    const { state } = await start()
    const minutes = (daily_limit || 1440) - 0.5
    await pass(minutes)
    expect(state).toMatchObject({ blocked: false, leftSeconds: daily_limit ? 30 : -1 })
    expect(service.used).toBe(minutes * 60)
  })

  it('blocks the app when it reaches the daily limit, and is not counted any further', async () => {
    const service = countingService(0, { daily_limit: 30 })
    const { state } = await start()
    await pass(45)
    expect(state).toMatchObject({ blocked: true, blockReason: 'limit', usedSeconds: 1800, leftSeconds: 0 })
    expect(service.used).toBe(1800)
    expect(toast).toHaveBeenCalledTimes(1)
  })

  it('is not counted while the app is in the background, even if the youth mode settings arrive from the service only then', async () => {
    const service = countingService()
    const mode = await start()
    await pass(5)
    const answer = answerLater()
    void mode.onShow()
    mode.pauseHeartbeat()
    answer(status({ used_seconds: 300 }))
    await pass(60)
    expect([mode.state.usedSeconds, service.used]).toEqual([300, 300])
  })

  it.each([
    ['refuses all reports', false],
    ['counts the time, but its replies are lost', true],
  ])('is neither lost nor counted twice if for an hour the service %s', async (_, hears) => {
    // The user has already spent 20 minutes (1200 seconds) in the app today, on another device.
    const service = countingService(1200, { daily_limit: 0 })
    const { state } = await start()
    await pass(10)
    Object.assign(service, { answers: false, hears })
    await pass(60)
    expect(state.usedSeconds).toBe(90 * 60)
    Object.assign(service, { answers: true, hears: true })
    await pass(10)
    expect(state.usedSeconds).toBe(100 * 60)
    expect((await start()).state.usedSeconds).toBe(100 * 60)
  })

  it('is still known for each date after the clock was set to another day and back', async () => {
    removeStorage('token')
    setStorage('minor_mode_v1', { on: true, curfew: false, todayDate: '2025-12-23', todaySeconds: 600 })
    const mode = await start()
    const usedOn = async (time: string) => {
      at(time)
      await mode.onShow()
      await pass(1)
      return mode.state.usedSeconds / 60
    }
    expect(await usedOn('2025-12-23T23:50:00')).toBe(11)
    expect(await usedOn('2025-12-24T00:10:00')).toBe(1)
    expect(await usedOn('2025-12-22T23:00:00')).toBe(1)
    expect(await usedOn('2025-12-23T12:00:00')).toBe(12)
    expect(await usedOn('2025-12-24T12:00:00')).toBe(2)
    expect((await start()).state.usedSeconds).toBe(120)
    expect(mode.state.totalSeconds).toBe(300)
  })

  it('does not include yesterday, even if midnight comes later for the service than for the phone', async () => {
    at('2025-12-23T23:50:10')
    const service = countingService(3000, { daily_limit: 0 })
    const { state } = await start()
    await pass(12)
    expect(state.usedSeconds).toBe(3720)
    service.used = 0
    await pass(3)
    // The app counts 30 seconds at a time. It has done so eleven times since midnight by the phone's clock.
    expect(state.usedSeconds).toBe(330)
  })
})

describe('a youth mode status from the service', () => {
  it('changes only the settings that it contains', async () => {
    const { state } = await start()
    const answers = [
      { daily_limit: '90', curfew_start: '21:30', curfew_enabled: '1', age_band: 16, guardian_phone: '139' },
      { curfew_start: '', age_band: 0, daily_limit: null },
      {},
    ]
    for (const data of answers) {
      request.mockResolvedValueOnce({ code: 200, data })
      await pass(0.5)
    }
    expect(state).toMatchObject({ on: true, dailyLimit: 90, curfewStart: '21:30', curfewEnd: '06:00' })
    expect(state).toMatchObject({ curfewEnabled: true, ageBand: 12, guardianPhone: '139', usedSeconds: 90 })
  })

  it('is ignored if a guardian has turned youth mode off meanwhile', async () => {
    const mode = await start()
    const answer = answerLater()
    await pass(0.5)
    request.mockResolvedValue({ code: 200, data: { on: false } })
    await mode.sendAndApplyStatus('disable', { password: '123456' })
    answer(status())
    await pass(1)
    expect(mode.state.on).toBe(false)
  })
})

describe('at the start of the app', () => {
  const record = { on: true, curfew: false, dailyLimit: 30, todayDate: '2025-12-23', todaySeconds: 1800 }

  it('the stored time limit blocks the app before the service has replied, and also if the service fails', async () => {
    setStorage('minor_mode_v1', JSON.stringify(record))
    const answer = answerLater()
    const mode = createYouthModeController({ state: initialState(), request, toast, enforceRouteNow })
    const loaded = mode.loadSettings()
    expect(mode.state).toMatchObject({ on: true, blocked: true, blockReason: 'limit' })
    await pass(0)
    expect(enforceRouteNow).toHaveBeenCalled()
    answer(refusal)
    await loaded
    expect(mode.state).toMatchObject({ on: true, blocked: true, loaded: true, showPrompt: false })
  })

  it.each([
    [
      'a guest on a new device is offered youth mode',
      undefined,
      '',
      undefined,
      { on: false, showPrompt: true },
    ],
    [
      'users who have hidden the offer of youth mode do not see it',
      { promptHideUntil: 9e12 },
      '',
      undefined,
      { on: false, showPrompt: false },
    ],
    [
      'a hidden offer of youth mode returns after some days',
      { promptHideUntil: 1 },
      '',
      undefined,
      { on: false, showPrompt: true },
    ],
    [
      'youth mode is off if its stored settings cannot be read',
      'no {json',
      '',
      undefined,
      { on: false, showPrompt: true },
    ],
    [
      'an expired login does not turn youth mode off',
      record,
      '',
      undefined,
      { on: true, loggedIn: false, blocked: true },
    ],
    [
      'youth mode is off if it was turned off on another device',
      record,
      'secret',
      { on: false },
      { on: false, blocked: false },
    ],
    [
      'youth mode stays on if the database of the service is not ready',
      record,
      'secret',
      { struct_ok: false, missing_tables: ['a'] },
      { on: true, serverSynced: false, missingTables: ['a'] },
    ],
    [
      'signing in with another account does not turn youth mode off',
      { ...record, userId: '2' },
      'secret',
      { on: false },
      { on: true, blocked: true, loggedIn: false },
    ],
  ])('%s', async (_, kept, token, data, expected) => {
    if (kept) setStorage('minor_mode_v1', kept)
    setStorage('token', token)
    request.mockResolvedValue(data ? { code: 200, data } : refusal)
    expect((await start()).state).toMatchObject(expected)
  })

  it('youth mode stays off without a reply of the service if the app has already learned that it was turned off on another device', async () => {
    setStorage('minor_mode_v1', record)
    request.mockResolvedValue({ code: 200, data: { on: false } })
    await start()
    request.mockResolvedValue(refusal)
    expect((await start()).state.on).toBe(false)
  })
})

it.each([
  ['even if the device has stored older ones', { on: true, userId: '1' }],
  ['if the device has stored none', null],
])('a login loads the youth mode settings of the account, %s', async (_, record) => {
  setStorage('minor_mode_v1', record)
  removeStorage('token')
  const mode = await start()
  expect(request).not.toHaveBeenCalled()
  setStorage('token', 'new')
  request.mockResolvedValue(status({ daily_limit: 90 }))
  void mode.onLoginChange()
  await pass(0)
  expect(mode.state).toMatchObject({ on: true, loggedIn: true, dailyLimit: 90 })
})

it('logging out turns youth mode off, even if the service replies to an earlier request afterwards', async () => {
  const mode = await start()
  await pass(1)
  const answer = answerLater()
  await pass(0.5)
  removeStorage('token')
  mode.onLogout()
  answer(status())
  await pass(5)
  expect(mode.state).toMatchObject({ on: false, showPrompt: false })
  expect(getStorage('minor_mode_v1')).toBe('')
})

it('in youth mode, the article about contacting customer service can be read for only ten minutes, and setting the clock back gives no more time', async () => {
  const mode = await start()
  mode.openServiceAssist()
  await pass(9.9)
  expect(mode.state.serviceGrace).toBe(true)
  at('2025-12-22T10:00:00')
  await pass(0.2)
  expect(mode.state.serviceGrace).toBe(false)
})
