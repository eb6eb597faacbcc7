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
  ['allows all texts', () => results({ is_compliant: true }), true],
  [
    'refuses some texts',
    () => results(refusal, { is_compliant: true }, {}, { is_compliant: 0 }),
    false,
    ['请修改：\n\n【力量】：包含暴力内容\n【未知字段】包含违规内容', 'info'],
  ],
  [
    'rejects one text for good',
    () => results(refusal, risk),
    false,
    ['触发风控敏感无法通过审核，请输入合规内容', 'error'],
  ],
  [
    'fails with a reason',
    () => Promise.resolve({ code: 500, msg: '审核暂停' }),
    false,
    ['审核暂停', 'error'],
  ],
  ['sends an empty reply', () => Promise.resolve({}), false, ['审核服务异常，请稍后重试', 'error']],
  [
    'has had too many requests',
    () => Promise.reject({ code: 429 }),
    false,
    ['操作太频繁，请稍后再试', 'error'],
  ],
  ['cannot be reached', () => Promise.reject(new Error('网络异常')), true],
])('tells the user the result if the service %s', async (_name, answer, passes, message) => {
  vi.mocked(api.contentModeration).mockImplementation(answer)
  const { checking, moderateTexts } = useModeration(show)
  const passed = moderateTexts(texts, '请修改：')
  expect(checking.value).toBe(true)
  expect(await passed).toBe(passes)
  expect(checking.value).toBe(false)
  expect(show.mock.calls).toEqual(message ? [message] : [])
})

test.each([
  [{ message: '网络异常', isReplyLost: true }, '请检查网络'],
  [{ code: 503, msg: '系统维护中' }, '系统维护中'],
])('with `unavailableText`, texts are refused if the check fails with %o', async (failure, message) => {
  vi.mocked(api.contentModeration).mockRejectedValue(failure)
  const { moderateTexts } = useModeration(show, { check_copyright: true, unavailableText: '请检查网络' })
  expect(await moderateTexts(texts)).toBe(false)
  expect(show).toHaveBeenCalledWith(message, 'error')
  expect(api.contentModeration).toHaveBeenLastCalledWith({ texts, check_copyright: true })
})
