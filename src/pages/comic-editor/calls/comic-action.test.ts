import { beforeEach, expect, it, vi } from 'vitest'
import { plainHttp } from '@/api/plain-http'
import { createApiError } from '@/api/request-client'
import { checkLogin } from '@/shell/check-login'
import { callComicAction } from './comic-action'

vi.mock('@/api/plain-http', () => ({ plainHttp: { post: vi.fn() }, bearerAuthHeader: () => ({}) }))
vi.mock('@/shell/check-login', () => ({ checkLogin: vi.fn() }))
const answer = vi.mocked(plainHttp.post)
beforeEach(() => void vi.clearAllMocks())

it.each([
  ['data in an envelope', { code: 200, data: { x: 1 } }, { x: 1 }],
  ['an envelope within another', { code: 200, data: { code: 200, msg: '', data: { x: 1 } } }, { x: 1 }],
  ['nothing but yes', { code: 200 }, undefined],
  ['data without a verdict', { data: [1] }, [1]],
  ['a record as it stands', { list: [1] }, { list: [1] }],
])('resolves with %s', async (_, reply, data) => {
  answer.mockResolvedValue(reply)
  expect(await callComicAction('list_pages')).toEqual(data)
})

it.each([
  ['a refusal', { code: 500, msg: '队列繁忙', data: { queue_full: 1 } }, '队列繁忙', 500, { queue_full: 1 }],
  ['one within a yes', { code: 200, data: { code: 403, msg: '请先签约' } }, '请先签约', 403, null],
  ['one with its code as text', { code: '500', message: '队列繁忙' }, '队列繁忙', 500, null],
  ['one without words', { code: 500 }, '请求失败', 500, null],
])('rejects with %s', async (_, reply, message, code, data) => {
  answer.mockResolvedValue(reply as any)
  await expect(callComicAction('list_pages')).rejects.toMatchObject({ message, code, data })
})

it.each([
  ['a gateway', { message: 'HTTP 502', response: { status: 502, data: '<html>' } }, 502, '<html>'],
  ['silence', { message: '您的网络遇到问题，请刷新后重试', code: -2 }, -1, null],
])('%s is no answer', async (_, failure, code, data) => {
  answer.mockRejectedValue(createApiError({ ...failure, isReplyLost: true }))
  const { message } = failure
  await expect(callComicAction('ai_split_shots')).rejects.toMatchObject({
    message,
    code,
    data,
    isReplyLost: true,
  })
})

it('neither is a page of HTML that says 200', async () => {
  answer.mockResolvedValue('<html>' as never)
  await expect(callComicAction('list_pages')).rejects.toMatchObject({ isReplyLost: true })
})

it('a refusal by the status is told in the words of the service', async () => {
  const data = { violation: { reason: '涉及血腥描写' } }
  const response = { status: 400, data: { code: 400, msg: '内容未通过审核', data } }
  answer.mockRejectedValue(createApiError({ message: 'HTTP 400', response }))
  await expect(callComicAction('save_layer')).rejects.toMatchObject({
    message: '内容未通过审核',
    code: 400,
    data,
  })
})

it('what a phone without a connection has not sent is not looked for', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false)
  answer.mockRejectedValue(createApiError({ message: '网络', isReplyLost: true }))
  await expect(callComicAction('ai_split_shots')).rejects.toMatchObject({ isReplyLost: false })
})

it('looks after the login when the service no longer knows it', async () => {
  answer.mockResolvedValue({ code: 401, msg: '请先登录' })
  await expect(callComicAction('list_pages')).rejects.toThrow('请先登录')
  expect(checkLogin).toHaveBeenCalledOnce()
})

it('does not ask by itself while nobody is signed in', async () => {
  await expect(callComicAction('list_pages', {}, { polled: true })).rejects.toThrow('请先登录')
  expect(answer).not.toHaveBeenCalled()
})
