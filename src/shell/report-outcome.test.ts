import { beforeEach, expect, test, vi } from 'vitest'
import type { ApiReply } from '@/api/records/reply'
import { createApiError } from '@/api/request-client'
import { removeStorage, setStorage } from '@/platform/storage'
import { reportOutcome, defaultUnknownText } from './report-outcome'

const words = { refusalText: '保存失败', noReplyText: '保存失败，请重试' }
const lost = () => Promise.reject(createApiError({ message: '网络异常', isReplyLost: true }))
const refusedWith = (code: number, msg: string) => () =>
  Promise.reject(createApiError({ message: msg, msg, code }))
const refusedBy = (status: number) => () =>
  Promise.reject(createApiError({ message: `HTTP ${status}`, response: { status } }))
const failedOnTheWay = () =>
  Promise.reject(createApiError({ message: '服务器错误', code: 500, response: { status: 500 } }))

beforeEach(() => setStorage('token', 't'))

test.each([
  ['made', async () => ({ code: 200 }), false, []],
  ['refused with a reason', async () => ({ code: 400, msg: '名称已存在' }), true, ['名称已存在']],
  ['refused with a technical text', refusedWith(500, 'HTTP 500'), true, [words.refusalText]],
  ['refused with nothing but an HTTP status', refusedBy(400), undefined, [words.noReplyText]],
  ['made, although the service then failed', failedOnTheWay, true, []],
  ['not made, because the service failed', failedOnTheWay, false, ['服务器错误']],
  ['made, although the reply was lost', lost, true, []],
  ['not made, because the request was lost', lost, false, [words.noReplyText]],
  ['possibly made, because the reply was lost and the check failed', lost, undefined, [defaultUnknownText]],
])('the user sees the right message, if any, for a change that was %s', async (_, request, isMade, told) => {
  const showMessage = vi.fn()
  const outcome = await reportOutcome(request(), { ...words, checkDone: async () => isMade, showMessage })
  expect(showMessage.mock.calls.flat()).toEqual(told)
  expect(Boolean(outcome)).toBe(!told.length)
})

test.each([
  ['a user whose login expires', 't', () => Promise.resolve().then(() => removeStorage('token')), []],
  ['a guest who needs a login', '', refusedBy(401), []],
  ['a guest without a connection', '', lost, [words.noReplyText]],
  [
    'a guest who is refused in a normal reply',
    '',
    async () => ({ code: 401, msg: '请先登录' }),
    ['请先登录'],
  ],
])(
  '%s learns about a failure only once: on the page or through the login page',
  async (_, token, request, told) => {
    const showMessage = vi.fn()
    setStorage('token', token)
    await reportOutcome(request() as Promise<ApiReply>, { ...words, showMessage })
    expect(showMessage.mock.calls.flat()).toEqual(told)
  },
)
