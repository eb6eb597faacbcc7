import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ApiReply } from '@/api/records/reply'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { createYouthModeController } from './controller'
import { createGuardian } from './guardian'
import { passwordDigest } from './record'
import { initialState } from './state'

const request = vi.fn<(method: string, action: string, body?: object) => Promise<ApiReply>>()

async function start() {
  const mode = createYouthModeController({
    state: initialState(),
    request,
    toast: () => {},
    enforceRouteNow: () => {},
  })
  await mode.loadSettings()
  await mode.onShow()
  return { state: mode.state, mode, guardian: createGuardian(mode) }
}

/** Starts youth mode for a guest. The device has stored a hash of the guardian's password, which is 123456. */
async function restricted(fields: object = {}) {
  const pwdHash = await passwordDigest('123456')
  setStorage('minor_mode_v1', { on: true, pwdHash, curfew: false, dailyLimit: 30, ...fields })
  removeStorage('token')
  return start()
}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2025-12-23T10:00:00') })
  localStorage.clear()
  setStorage('user', { id: 7 })
  request.mockReset().mockResolvedValue({ code: 400, msg: '未开启未成年人模式' })
})
afterEach(() => vi.useRealTimers())

it('the same guardian password has a different hash for each account', async () => {
  const digests = [await passwordDigest('123456')]
  setStorage('user', JSON.stringify({ user_id: 8 }))
  digests.push(await passwordDigest('123456'))
  removeStorage('user')
  digests.push(await passwordDigest('123456'))
  expect(new Set(digests).size).toBe(3)
  // The SHA-256 hash of salt, user and password: pq_k7_hasty_fern|guest|123456. Devices have stored such hashes, so
  // it must stay the same.
  expect(digests[2]).toBe('e19ba0a1b49c82c4e987268c197b18f73fd12ec674a69c951b65582ddc3958de')
})

it('extra time that a guardian allows can only be used on the same day', async () => {
  const { guardian, state, mode } = await restricted({ todayDate: '2025-12-23', todaySeconds: 1800 })
  expect(await guardian.grantExtraTime('654321')).toMatchObject({ code: 400, msg: '密码错误' })
  expect(state.blocked).toBe(true)
  expect(await guardian.grantExtraTime('123456')).toMatchObject({ code: 200 })
  expect(state).toMatchObject({ blocked: false, leftSeconds: 900, dailyLimit: 30 })
  expect((await start()).state.leftSeconds).toBe(900)
  vi.setSystemTime(new Date('2025-12-24T10:00:00'))
  await mode.onShow()
  expect(state.leftSeconds).toBe(1800)
  expect(request).not.toHaveBeenCalled()
})

it('after a guardian has changed the password, only the new one turns youth mode off', async () => {
  const { guardian, state } = await restricted()
  expect(await guardian.changePassword('123456', '12345', '12346')).toMatchObject({
    msg: '两次输入的新密码不一致',
  })
  expect(await guardian.changePassword('123456', '12345', '12345')).toMatchObject({ msg: '密码至少 6 位' })
  expect(await guardian.changePassword('1234567', '654321', '654321')).toMatchObject({ msg: '原密码错误' })
  expect(await guardian.changePassword('123456', '654321', '654321')).toMatchObject({ code: 200 })
  expect(await guardian.disable('123456')).toMatchObject({ msg: '密码错误' })
  expect(await guardian.disable('654321')).toMatchObject({ code: 200 })
  expect([state.on, getStorage('minor_mode_v1')]).toEqual([false, ''])
})

it('a guardian who wants to turn youth mode off has to log in if the device has stored no password', async () => {
  const { guardian, state } = await restricted({ pwdHash: '' })
  for (const reply of [await guardian.verifyPassword('123456'), await guardian.disable('123456')])
    expect(reply).toMatchObject({ code: 401, needLogin: true })
  expect(state.on).toBe(true)
})

it('youth mode cannot be turned off by signing in with another account while the service fails', async () => {
  const { guardian, mode } = await restricted({ userId: '1', pwdHash: 'of their password' })
  setStorage('token', 'secret')
  request.mockResolvedValueOnce({ code: -1 })
  await mode.loadSettings(true)
  for (const reply of [await guardian.disable('123456'), await guardian.verifyPassword('123456')])
    expect(reply).toMatchObject({ needLogin: true })
  expect(mode.state).toMatchObject({ on: true, loggedIn: false })
})

it('if youth mode is on only on this device, and off in the account, the guardian password is checked on the device', async () => {
  const { guardian, state } = await restricted()
  setStorage('token', 'secret')
  expect(await guardian.verifyPassword('654321')).toMatchObject({ code: 400, msg: '未开启未成年人模式' })
  expect(await guardian.verifyPassword('123456')).toMatchObject({ code: 200 })
  expect(state).toMatchObject({ on: true, serverSynced: false })
})

it('turning youth mode on or off succeeds at the second attempt if the reply to the first was lost', async () => {
  setStorage('token', 'secret')
  const { guardian, state } = await start()
  const second = { code: 400, msg: '未成年人模式已经开启' }
  request.mockResolvedValueOnce(second).mockResolvedValueOnce({ code: 400, msg: '密码错误' })
  expect(await guardian.enable('654321', '654321')).toEqual(second)
  request.mockResolvedValueOnce(second).mockResolvedValueOnce({ code: 200, data: { on: true } })
  expect(await guardian.enable('123456', '123456')).toMatchObject({ code: 200 })
  expect(state.on).toBe(true)
  request.mockResolvedValueOnce({ code: 400, msg: '未开启未成年人模式' })
  expect(await guardian.disable('123456')).toMatchObject({ code: 200 })
  expect(state.on).toBe(false)
})

it('if the service refuses to turn youth mode on, the guardian learns the reason without waiting for the status', async () => {
  setStorage('token', 'secret')
  const { guardian } = await start()
  const refusal = { code: 400, msg: '手机号已绑定其他账号' }
  request.mockResolvedValueOnce(refusal).mockResolvedValueOnce({ code: 400, msg: '未开启未成年人模式' })
  request.mockReturnValue(new Promise(() => {}))
  expect(await guardian.enable('123456', '123456', '13900000000')).toEqual(refusal)
})

it('changed youth mode settings take effect at once, even if the reply does not contain them', async () => {
  setStorage('token', 'secret')
  const { guardian, state } = await start()
  const answer = (data: object) =>
    request.mockResolvedValueOnce({ code: 200 }).mockResolvedValueOnce({ code: 200, data })
  answer({ on: true, daily_limit: 60 })
  await guardian.enable('123456', '123456')
  expect(state.on).toBe(true)
  answer({ on: true, daily_limit: 90 })
  await guardian.updateSettings('123456', { daily_limit: 90 })
  expect(state.dailyLimit).toBe(90)
})

it('a change of the guardian password succeeds if only its reply was lost', async () => {
  setStorage('token', 'secret')
  const { guardian } = await start()
  const change = () => guardian.changePassword('123456', '654321', '654321')
  const [lost, wrong, yes] = [{ code: -1 }, { code: 400, msg: '密码错误' }, { code: 200 }]
  request.mockReset().mockResolvedValueOnce(wrong)
  expect(await change()).toEqual(wrong)
  // The service has clearly refused the change, so the app does not send another request to check the new password.
  // The service counts each check as an attempt, and too many wrong passwords lead to a lock.
  expect(request).toHaveBeenCalledOnce()
  request.mockResolvedValueOnce(lost).mockResolvedValueOnce(lost)
  expect(await change()).toEqual(lost)
  request.mockResolvedValueOnce(wrong).mockResolvedValue(yes)
  expect(await change()).toMatchObject(yes)
  // The service failed after it had saved the password.
  request.mockResolvedValueOnce({ code: 500 })
  expect(await guardian.changePassword('654321', '123123', '123123')).toMatchObject(yes)
})

it('the offer of youth mode stays hidden for seven days after the user has hidden it', async () => {
  const { guardian, state } = await start()
  expect(await guardian.hidePrompt()).toMatchObject({ msg: '已改为 7 天内不再提示' })
  expect(state.showPrompt).toBe(false)
  vi.setSystemTime(new Date('2025-12-30T09:59:00'))
  expect((await start()).state.showPrompt).toBe(false)
  vi.setSystemTime(new Date('2025-12-30T10:01:00'))
  expect((await start()).state.showPrompt).toBe(true)
})
