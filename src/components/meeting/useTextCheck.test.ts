import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import { networkText } from '@/api/failure-keywords'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { useTextCheck } from './useTextCheck'

vi.mock('@/api', () => ({ api: { contentModeration: vi.fn() } }))
vi.mock('@/shell/dialogs', () => ({ showAlert: vi.fn() }))
vi.mock('@/shell/login-gates', () => ({ hasLoginToken: vi.fn(() => true) }))

const results = (...list: object[]) => Promise.resolve({ code: 200, data: { results: list } })

it.each<[string, string, () => Promise<any>]>([
  [
    'is refused with a reason',
    '意见不合规：包含血腥内容',
    () => results({ is_compliant: false, reason: '包含血腥内容' }),
  ],
  [
    'is refused without a reason',
    '意见不合规：请修改后重试',
    () => results({ is_compliant: false, rejected: true }),
  ],
  ['cannot be checked because the service sends no result', '检测失败，请稍后重试', () => results()],
  ['cannot be checked because the service has an error', '检测失败', () => Promise.resolve({ code: 500 })],
  ['follows too soon after other requests', '操作太频繁，请稍后再试', () => Promise.resolve({ code: 429 })],
  [
    'follows too soon after other requests and the service says how long to wait',
    '一分钟后再来',
    () => Promise.reject({ code: 429, msg: '一分钟后再来' }),
  ],
  [
    'cannot be checked because the service is unavailable',
    '网络错误，请稍后重试',
    () => Promise.reject(new Error('HTTP 502')),
  ],
  ['cannot be checked in time', networkText, () => Promise.reject(new Error('Request Timeout'))],
])(
  'if the opinion that a user adds to a discussion between characters %s, an alert says "%s"',
  async (_, text, answer) => {
    vi.mocked(api.contentModeration).mockImplementation(answer)
    expect(await useTextCheck().moderateText('让她回头')).toBe(false)
    expect(showAlert).toHaveBeenLastCalledWith(text)
  },
)

it('if the login has expired when the opinion of a user is checked for forbidden content, only the login page shows a message', async () => {
  vi.mocked(showAlert).mockClear()
  vi.mocked(hasLoginToken).mockReturnValueOnce(false)
  vi.mocked(api.contentModeration).mockRejectedValue({ code: 401, msg: '登录已过期' })
  expect(await useTextCheck().moderateText('让她回头')).toBe(false)
  expect(showAlert).not.toHaveBeenCalled()
})

it('the opinion of a user is accepted if the check for forbidden content returns no verdict', async () => {
  vi.mocked(api.contentModeration).mockImplementation(() => results({ label: '意见' }))
  expect(await useTextCheck().moderateText('让她回头')).toBe(true)
})

it('a user who adds two opinions to a discussion between characters within a few seconds is told to wait', async () => {
  vi.mocked(api.contentModeration).mockImplementation(() => results({ is_compliant: true }))
  const { moderateText } = useTextCheck()
  expect(await moderateText('让她回头')).toBe(true)
  expect(await moderateText('')).toBe(true)
  expect(await moderateText('别让她回头')).toBe(false)
  expect(showAlert).toHaveBeenLastCalledWith('操作太频繁，请稍后再试')
  expect(await moderateText('字'.repeat(201))).toBe(false)
  expect(showAlert).toHaveBeenLastCalledWith('意见不能超过200字')
})
