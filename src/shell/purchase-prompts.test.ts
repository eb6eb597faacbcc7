import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/api'
import { showModal } from '@/platform/dialogs'
import { switchTab } from '@/platform/pages'
import { adviseBeforeCreation, promptPurchase } from './purchase-prompts'

vi.mock('@/api', () => ({ api: { getUserInfo: vi.fn() } }))
vi.mock('@/platform/dialogs', () => ({ showModal: vi.fn() }))
vi.mock('@/platform/pages', () => ({ switchTab: vi.fn() }))

const user = vi.mocked<() => Promise<any>>(api.getUserInfo)
const modal = vi.mocked(showModal).mockResolvedValue({ confirm: false, cancel: true })
let now = 0

beforeEach(() => {
  vi.useFakeTimers({ now: (now += 3_600_000) })
  modal.mockClear()
})
afterEach(() => {
  vi.useRealTimers()
})

it.each([
  [
    'a member with less than 10,000 credits is advised to buy more',
    { is_vip: 1, word_count: 9999 },
    '字包可能不足',
    /^· 当前字包余额 9,999，低于 1 万。创建角色过程中[^·]*\n\n是否前往会员中心？$/,
  ],
  [
    'a user with enough credits, but without a membership, is advised to buy a membership',
    { is_vip: 0, word_count: 50_000 },
    '建议先开通会员',
    /^· 您当前未开通会员[^·]*\n\n是否前往会员中心？$/,
  ],
  [
    'a user without a membership, whose number of credits is invalid and so counts as 0, is advised to buy a membership and credits',
    { is_vip: '0', word_count: 'x' },
    '建议先开通会员',
    /^· 您当前未开通会员.*\n· 当前字包余额 0，/,
  ],
])('before creating a character, %s, at most once a minute', async (_, record, title, content) => {
  user.mockResolvedValue({ code: 200, data: record })
  const advice = await adviseBeforeCreation({ action: '创建角色' })
  expect(advice).toMatchObject({ ok: true, prompted: true, isVip: record.is_vip === 1 })
  expect(modal).toHaveBeenCalledWith(
    expect.objectContaining({ title, content: expect.stringMatching(content), cancelText: '继续创作' }),
  )
  vi.advanceTimersByTime(59_999)
  expect((await adviseBeforeCreation()).prompted).toBe(false)
  vi.advanceTimersByTime(1)
  expect((await adviseBeforeCreation()).prompted).toBe(true)
})

it.each([
  [
    'a member with enough credits',
    () => user.mockResolvedValue({ data: { is_vip: 1, word_count: 10_000 } }),
    10_000,
  ],
  [
    'a user whose data contains no number of credits',
    () => user.mockResolvedValue({ data: { is_vip: 0 } }),
    null,
  ],
  ['a user whose data failed to load', () => user.mockRejectedValue(new Error('down')), null],
])('%s is not advised to buy anything', async (_, prepare, credits) => {
  prepare()
  expect(await adviseBeforeCreation()).toEqual({ ok: true, prompted: false, credits, isVip: true })
  expect(modal).not.toHaveBeenCalled()
})

it.each([
  ['字数不足，请购买字包', '字数不足，请购买字包'],
  ['HTTP 402: Payment Required', expect.stringContaining('是否前往会员中心')],
])(
  'a user without enough credits sees a readable reason and can go to the VIP page if the service says "%s"',
  async (said, content) => {
    modal.mockResolvedValueOnce({ confirm: true, cancel: false })
    promptPurchase('credits', said)
    await vi.waitFor(() => expect(switchTab).toHaveBeenCalledWith('/pages/vip/vip'))
    expect(modal).toHaveBeenCalledWith(expect.objectContaining({ title: '字包余额不足', content }))
  },
)
