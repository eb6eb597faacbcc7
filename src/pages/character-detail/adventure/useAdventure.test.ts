import { effectScope, reactive } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { networkText } from '@/api/failure-keywords'
import type { GuguPlay } from '@/api/records/gugu'
import { useAdventure } from './useAdventure'
import type { Draft } from './useDrafts'

const api = vi.hoisted(() => ({
  getGuguPlayResults: vi.fn(),
  getGuguPlayAlbum: vi.fn(),
  submitGuguPlay: vi.fn(),
  getGuguPlayTaskStatus: vi.fn(),
}))
const promptPurchase = vi.hoisted(() => vi.fn())
vi.mock('@/api', () => ({ api }))
vi.mock('@/shell/purchase-prompts', () => ({ promptPurchase }))
vi.mock('@/shell/login-gates', () => ({ hasLoginToken: () => true }))

const scope = effectScope(true)
beforeEach(() => {
  vi.useFakeTimers()
  Object.values(api).forEach((call) => call.mockReset())
  promptPurchase.mockReset()
  api.getGuguPlayResults.mockResolvedValue({ code: 200, data: { list: [], total: 0 } })
  api.getGuguPlayAlbum.mockResolvedValue({ code: 200, data: { list: [{ id: 3 }], total: 1 } })
})
afterEach(() => void vi.useRealTimers())

async function begin(draft: Partial<Draft> = {}, adventureType: Partial<GuguPlay> = {}) {
  const own: Draft = reactive({
    params: {},
    portraitId: '',
    sent: [],
    acceptedParams: '',
    store: vi.fn(),
    ...draft,
  })
  const onDone = vi.fn()
  const adventure = scope.run(() =>
    useAdventure({ characterId: 1, adventureType: { id: 2, ...adventureType }, draft: own, onDone }),
  )!
  await vi.advanceTimersByTimeAsync(0)
  return { adventure, draft: own, onDone }
}

it('if an adventure is not ready after 120 checks, the user is told that it takes longer, not that it has failed', async () => {
  api.submitGuguPlay.mockResolvedValue({ code: 200, data: { task_id: 9 } })
  api.getGuguPlayTaskStatus.mockResolvedValue({ code: 200, data: { status: 1 } })
  const { adventure, onDone } = await begin()
  void adventure.submit()
  await vi.advanceTimersByTimeAsync(130 * 3000)
  expect(api.getGuguPlayTaskStatus).toHaveBeenCalledTimes(120)
  expect(adventure.problem.text).toBe('生成时间较长，完成后可在「生成记录」中查看')
  expect(onDone).not.toHaveBeenCalled()
})

it('when an adventure has failed, the user is told that the credits were refunded', async () => {
  api.submitGuguPlay.mockResolvedValue({ code: 200, data: { id: 9 } })
  api.getGuguPlayTaskStatus.mockRejectedValueOnce(new Error()).mockResolvedValue({ status: '3' })
  const { adventure } = await begin()
  void adventure.submit()
  await vi.advanceTimersByTimeAsync(3000)
  expect(adventure.problem.text).toContain('已经全额退款')
})

const lostReply = Object.assign(new Error(), { isReplyLost: true })
const refusal = (code: number, msg: string) =>
  Object.assign(new Error(msg), { code, msg, response: { status: code } })
const unknown = '奇遇可能已经开始'
it.each([
  ['is not charged again if the first reply was lost', () => Promise.reject(lostReply), true, unknown],
  ['is not charged again if the first reply was an error page', async () => '<html>', true, unknown],
  [
    'is not charged again if the first try ended with a general server error',
    () => Promise.reject(refusal(500, '服务器繁忙')),
    true,
    unknown,
  ],
  [
    'is not charged again if the first one failed because the login had expired',
    () => Promise.reject(refusal(401, '请先登录')),
    true,
    unknown,
  ],
  [
    'is not charged again if the first reply reports success, but not which adventure has begun',
    async () => ({ code: 200, msg: '操作成功' }),
    true,
    unknown,
  ],
  [
    'is not charged again if the first reply reports success and mentions the membership (会员), as some refusals do',
    async () => ({ code: 200, msg: '会员奇遇已开始' }),
    true,
    unknown,
  ],
  [
    'counts as a new request if the first one failed because of forbidden content',
    () => Promise.reject(refusal(500, '内容违规')),
    false,
    '内容违规',
  ],
  [
    'is not charged again if the first try was refused without a reason',
    async () => ({ code: 400 }),
    true,
    '生成失败，请重试',
  ],
  [
    'counts as a new request if the first one was refused with a reason',
    async () => ({ code: 400, msg: '玩法已下架' }),
    false,
    '玩法已下架',
  ],
  [
    'counts as a new request if the first one was refused because of too few credits',
    async () => ({ code: 402, msg: '余额不够了' }),
    false,
    '余额不够了',
    true,
  ],
  [
    'counts as a new request if the first one ended with a server error that mentions too few credits',
    () => Promise.reject(refusal(500, '字数不足')),
    false,
    '字数不足',
    true,
  ],
  [
    'counts as a new request if the first one ended with a server error that mentions a low balance',
    () => Promise.reject(refusal(500, '字包余额不足')),
    false,
    '字包余额不足',
  ],
])('a second try to start an adventure %s', async (_, answer, isKept, told, needsWords = false) => {
  api.submitGuguPlay.mockImplementation(answer)
  const { adventure } = await begin()
  await adventure.submit()
  await adventure.submit()
  const [first, second] = api.submitGuguPlay.mock.calls.map(([{ client_token }]) => client_token)
  expect(first).toMatch(/^\d+_[\da-z]{1,8}$/)
  expect(first === second).toBe(isKept)
  expect(adventure.problem.text).toContain(told)
  expect(promptPurchase).toHaveBeenCalledTimes(needsWords ? 2 : 0)
})

it('a second try is not charged again, even if the user has tried other choices meanwhile', async () => {
  api.submitGuguPlay.mockRejectedValue(lostReply)
  const { adventure, draft } = await begin()
  for (const scene of ['渡口', '雪山', '渡口']) {
    draft.params = { scene }
    await adventure.submit()
  }
  const [first, other, second] = api.submitGuguPlay.mock.calls.map(([{ client_token }]) => client_token)
  expect(second).toBe(first)
  expect(other).not.toBe(first)
})

it('after an adventure has begun, the displayed portrait is chosen for the next one, even if an earlier try with another portrait got no reply', async () => {
  api.getGuguPlayAlbum.mockResolvedValue({ code: 200, data: { list: [{ id: 3, is_display: 1 }, { id: 4 }] } })
  api.submitGuguPlay.mockRejectedValueOnce(lostReply).mockResolvedValueOnce({ code: 200, data: { id: 9 } })
  const { adventure, draft } = await begin()
  adventure.pickPortrait(4)
  await adventure.submit()
  expect((await begin(draft)).adventure.portraitId).toBe(4)
  adventure.pickPortrait(3)
  void adventure.submit()
  await vi.advanceTimersByTimeAsync(0)
  expect((await begin(draft)).adventure.portraitId).toBe(3)
})

it('if the user tries to start an adventure several times after a lost reply, all tries within half an hour are charged only once', async () => {
  api.submitGuguPlay.mockRejectedValueOnce(lostReply).mockRejectedValue(refusal(429, '操作过于频繁'))
  const { adventure } = await begin()
  const tokens = () => new Set(api.submitGuguPlay.mock.calls.map(([{ client_token }]) => client_token)).size
  for (let tries = 0; tries < 3; tries++) await adventure.submit()
  expect(tokens()).toBe(1)
  vi.setSystemTime(Date.now() + 31 * 60_000)
  for (let tries = 0; tries < 2; tries++) await adventure.submit()
  expect(tokens()).toBe(2)
})

const weather = { key: 'weather', label: '天气', type: 'select', options: ['细雨', 7], default: '细雨' }
const sent = { client_token: '1_a', portrait_id: 3, params: { weather: '大雪' } }
it.each([
  [
    'the default value of a field, even if the service sends it as a number',
    { ...weather, type: 'input', default: 3 },
    {},
    '3',
  ],
  ['the weather that the user has chosen before', weather, { params: { weather: '7' } }, '7'],
  [
    'the default weather if the one chosen before is no longer offered',
    weather,
    { params: { weather: '大雪' } },
    '细雨',
  ],
  [
    'the weather of an earlier request that got no reply, even if this weather is no longer offered',
    weather,
    { params: { weather: '大雪' }, sent: [sent] },
    '大雪',
  ],
])('when the user opens the form of an adventure, it shows %s', async (_, field, kept, wish) => {
  const { adventure, draft } = await begin(kept, { has_params: 1, param_config: JSON.stringify([field]) })
  adventure.showConfigOrPrice()
  expect(draft.params).toEqual({ weather: wish })
})

it.each([
  ['29 days later is not charged again', 29, true],
  ['31 days later counts as a new request', 31, false],
])('if the reply to the start of an adventure was lost, a new try %s', async (_, days, isKept) => {
  api.submitGuguPlay.mockRejectedValue(lostReply)
  const { adventure } = await begin()
  await adventure.submit()
  vi.setSystemTime(Date.now() + days * 24 * 60 * 60_000)
  await adventure.submit()
  const [first, second] = api.submitGuguPlay.mock.calls.map(([{ client_token }]) => client_token)
  expect(first === second).toBe(isKept)
})

it('a user who is offline when starting an adventure is not told that credits may have been charged', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false)
  api.submitGuguPlay.mockRejectedValue(lostReply)
  const { adventure } = await begin()
  await adventure.submit()
  expect(adventure.problem.text).toBe(networkText)
})

it.each([
  ['the service reports the correct total', 120],
  ['the service wrongly reports a total of 0', 0],
])('a user with 120 earlier adventures sees all of them if %s', async (_, total) => {
  const page = (length: number) => ({ list: Array.from({ length }, (_, id) => ({ id })), total })
  for (const length of [50, 50, 20]) api.getGuguPlayResults.mockResolvedValueOnce(page(length))
  const { adventure } = await begin()
  expect(adventure.pastResults.value?.rows).toHaveLength(120)
  api.getGuguPlayResults.mockClear()
  for (const length of [50, 0]) api.getGuguPlayResults.mockResolvedValueOnce(page(length))
  await adventure.pastResults.load()
  expect(api.getGuguPlayResults).toHaveBeenCalledTimes(2)
})
