import { beforeEach, expect, test, vi } from 'vitest'
import { failureOf } from '@/api/request-client'
import { removeStorage, setStorage } from '@/platform/storage'
import { tellOutcome, unknownText } from './tell-outcome'

const words = { refused: '保存失败', failed: '保存失败，请重试' }
const lost = () => Promise.reject(failureOf({ message: '网络异常', isUnanswered: true }))
const refusedWith = (code: number, msg: string) => () =>
  Promise.reject(failureOf({ message: msg, msg, code }))

beforeEach(() => setStorage('token', 't'))

test.each([
  ['taken', async () => ({ code: 200 }), false, []],
  ['refused with a reason', async () => ({ code: 400, msg: '名称已存在' }), true, ['名称已存在']],
  ['refused in technical words', refusedWith(500, 'HTTP 500'), true, [words.refused]],
  ['lost, and made all the same', lost, true, []],
  ['lost, and not made', lost, false, [words.failed]],
  ['lost, and nobody can say', lost, undefined, [unknownText]],
])('a change that was %s', async (_, request, isMade, told) => {
  const tell = vi.fn()
  const outcome = await tellOutcome(request(), { ...words, isMade: async () => isMade, tell })
  expect(tell.mock.calls.flat()).toEqual(told)
  expect(Boolean(outcome)).toBe(!told.length)
})

test('a login that has ended is told by the login page alone', async () => {
  const tell = vi.fn()
  removeStorage('token')
  expect(await tellOutcome(refusedWith(401, '请重新登录')(), { ...words, tell })).toBeUndefined()
  expect(tell).not.toHaveBeenCalled()
})
