import { beforeEach, expect, it, vi } from 'vitest'
import { plainHttp } from '@/api/plain-http'
import { createApiError } from '@/api/request-client'
import { ensureLogin } from '@/shell/ensure-login'
import { callComicAction } from './comic-action'

vi.mock('@/api/plain-http', () => ({ plainHttp: { post: vi.fn() }, bearerAuthHeader: () => ({}) }))
vi.mock('@/shell/ensure-login', () => ({ ensureLogin: vi.fn() }))
const post = vi.mocked(plainHttp.post)
beforeEach(() => void vi.clearAllMocks())

it.each([
  ['the data of a successful reply', { code: 200, data: { x: 1 } }, { x: 1 }],
  [
    'only the inner data if the service has wrapped its reply in a second one',
    { code: 200, data: { code: 200, msg: '', data: { x: 1 } } },
    { x: 1 },
  ],
  ['nothing if the reply only reports success', { code: 200 }, undefined],
  ['the data if the reply has no status code', { data: [1] }, [1]],
  ['the whole reply if it has neither a status code nor a data field', { list: [1] }, { list: [1] }],
])('`callComicAction` returns %s', async (_, reply, data) => {
  post.mockResolvedValue(reply)
  expect(await callComicAction('list_pages')).toEqual(data)
})

it.each([
  [
    'the reason and code of a refusal',
    { code: 500, msg: '队列繁忙', data: { queue_full: 1 } },
    '队列繁忙',
    500,
    { queue_full: 1 },
  ],
  [
    'the reason and code of a refusal, even if the service has wrapped it in a reply that reports success',
    { code: 200, data: { code: 403, msg: '请先签约' } },
    '请先签约',
    403,
    null,
  ],
  [
    'the code of a refusal as a number, even if the service sends this code as text',
    { code: '500', message: '队列繁忙' },
    '队列繁忙',
    500,
    null,
  ],
  ['the message 请求失败 if the service refuses without a reason', { code: 500 }, '请求失败', 500, null],
])('`callComicAction` fails with %s', async (_, reply, message, code, data) => {
  post.mockResolvedValue(reply as any)
  await expect(callComicAction('list_pages')).rejects.toMatchObject({ message, code, data })
})

it.each([
  ['a gateway error', { message: 'HTTP 502', response: { status: 502, data: '<html>' } }, 502, '<html>'],
  ['a network error', { message: '您的网络遇到问题，请刷新后重试', code: -2 }, -1, null],
])('the reply to a request of the comic editor counts as lost after %s', async (_, failure, code, data) => {
  post.mockRejectedValue(createApiError({ ...failure, isReplyLost: true }))
  const { message } = failure
  await expect(callComicAction('ai_split_shots')).rejects.toMatchObject({
    message,
    code,
    data,
    isReplyLost: true,
  })
})

it('an HTML page that arrives in place of data counts as a lost reply', async () => {
  post.mockResolvedValue('<html>' as never)
  await expect(callComicAction('list_pages')).rejects.toMatchObject({ isReplyLost: true })
})

it('a refusal with an HTTP error status keeps the reason that the service gives', async () => {
  const data = { violation: { reason: '涉及血腥描写' } }
  const response = { status: 400, data: { code: 400, msg: '内容未通过审核', data } }
  post.mockRejectedValue(createApiError({ message: 'HTTP 400', response }))
  await expect(callComicAction('save_layer')).rejects.toMatchObject({
    message: '内容未通过审核',
    code: 400,
    data,
  })
})

it('a request that failed offline does not count as a lost reply', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false)
  post.mockRejectedValue(createApiError({ message: '网络', isReplyLost: true }))
  await expect(callComicAction('ai_split_shots')).rejects.toMatchObject({ isReplyLost: false })
})

it('the login is checked when the service says that the user is signed out', async () => {
  post.mockResolvedValue({ code: 401, msg: '请先登录' })
  await expect(callComicAction('list_pages')).rejects.toThrow('请先登录')
  expect(ensureLogin).toHaveBeenCalledOnce()
})

it('the comic editor sends no automatic requests while the user is signed out', async () => {
  await expect(callComicAction('list_pages', {}, { polled: true })).rejects.toThrow('请先登录')
  expect(post).not.toHaveBeenCalled()
})
