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
  ['saved: the user sees no message', async () => ({ code: 200 }), false, []],
  [
    'refused with a reason: the user sees that reason',
    async () => ({ code: 400, msg: '名称已存在' }),
    true,
    ['名称已存在'],
  ],
  [
    'refused with a technical text: the user sees a readable message instead',
    refusedWith(500, 'HTTP 500'),
    true,
    [words.refusalText],
  ],
  [
    'refused with nothing but an HTTP status: the user is asked to try again',
    refusedBy(400),
    undefined,
    [words.noReplyText],
  ],
  ['saved before the service failed: the user sees no message', failedOnTheWay, true, []],
  [
    'not saved because the service failed: the user sees the error of the service',
    failedOnTheWay,
    false,
    ['服务器错误'],
  ],
  ['saved, but whose reply was lost: the user sees no message', lost, true, []],
  [
    'not saved because the request was lost: the user is asked to try again',
    lost,
    false,
    [words.noReplyText],
  ],
  [
    'possibly saved, but could not be checked: the user learns that the outcome is unknown',
    lost,
    undefined,
    [defaultUnknownText],
  ],
])('a change that was %s', async (_, request, isMade, told) => {
  const showMessage = vi.fn()
  const outcome = await reportOutcome(request(), { ...words, checkDone: async () => isMade, showMessage })
  expect(showMessage.mock.calls.flat()).toEqual(told)
  expect(Boolean(outcome)).toBe(!told.length)
})

test.each([
  [
    'shows no message if the login expires, because the login page does',
    't',
    () => Promise.resolve().then(() => removeStorage('token')),
    [],
  ],
  ['shows no message to a guest who is sent to the login page', '', refusedBy(401), []],
  [
    'shows no message if the user has declined to send it',
    't',
    () => Promise.reject(new Error('已取消生成')),
    [],
  ],
  ['asks a guest without a connection to try again', '', lost, [words.noReplyText]],
  [
    'tells a guest to log in if the login page does not open by itself',
    '',
    async () => ({ code: 401, msg: '请先登录' }),
    ['请先登录'],
  ],
])('after a failed change, the page %s', async (_, token, request, told) => {
  const showMessage = vi.fn()
  setStorage('token', token)
  await reportOutcome(request() as Promise<ApiReply>, { ...words, showMessage })
  expect(showMessage.mock.calls.flat()).toEqual(told)
})
