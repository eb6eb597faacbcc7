import { beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { useModeration } from './useModeration'

vi.mock('@/api', () => ({ api: { contentModeration: vi.fn() } }))

const show = vi.fn()
beforeEach(() => void show.mockReset())

const texts = [{ text: '听雨诀', label: '力量' }]
const refusal = { is_compliant: false, label: '力量', reason: '包含暴力内容' }
const risk = { is_compliant: false, rejected: true }
const results = (...list: object[]) => Promise.resolve({ code: 200, data: { results: list } })

test.each<[string, () => Promise<any>, boolean, [string, string]?]>([
  [
    'lets texts pass without a message if the service allows them',
    () => results({ is_compliant: true }),
    true,
  ],
  [
    'lists the refused texts with their reasons',
    () => results(refusal, { is_compliant: true }, {}, { is_compliant: 0 }),
    false,
    ['请修改：\n\n【力量】：包含暴力内容\n【未知字段】包含违规内容', 'info'],
  ],
  [
    'asks for other content, without a list of reasons, if the service blocks a text as too sensitive',
    () => results(refusal, risk),
    false,
    ['触发风控敏感无法通过审核，请输入合规内容', 'error'],
  ],
  [
    'shows the reason if the service fails with one',
    () => Promise.resolve({ code: 500, msg: '审核暂停' }),
    false,
    ['审核暂停', 'error'],
  ],
  [
    'shows a general error if the reply is empty',
    () => Promise.resolve({}),
    false,
    ['审核服务异常，请稍后重试', 'error'],
  ],
  [
    'asks the user to wait after too many requests',
    () => Promise.reject({ code: 429 }),
    false,
    ['操作太频繁，请稍后再试', 'error'],
  ],
  ['lets texts pass if the service cannot be reached', () => Promise.reject(new Error('网络异常')), true],
])('the check for forbidden content %s', async (_name, answer, passes, message) => {
  vi.mocked(api.contentModeration).mockImplementation(answer)
  const { moderating, moderateTexts } = useModeration(show)
  const passed = moderateTexts(texts, '请修改：')
  expect(moderating.value).toBe(true)
  expect(await passed).toBe(passes)
  expect(moderating.value).toBe(false)
  expect(show.mock.calls).toEqual(message ? [message] : [])
})

test.each([
  [
    'after a network error, and shows its own error message',
    { message: '网络异常', isReplyLost: true },
    '请检查网络',
  ],
  [
    'while the check is out of service, and shows the reason that the service gives',
    { code: 503, msg: '系统维护中' },
    '系统维护中',
  ],
])(
  'a page that insists on the check for forbidden content accepts no text %s',
  async (_, failure, message) => {
    vi.mocked(api.contentModeration).mockRejectedValue(failure)
    const { moderateTexts } = useModeration(show, { check_copyright: true, unavailableText: '请检查网络' })
    expect(await moderateTexts(texts)).toBe(false)
    expect(show).toHaveBeenCalledWith(message, 'error')
    expect(api.contentModeration).toHaveBeenLastCalledWith({ texts, check_copyright: true })
  },
)
