import { afterEach, expect, it, vi } from 'vitest'
import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import { appBridge, type AppBridge } from '@/platform/app-bridge'
import { writingV2Request } from './request'
import { session } from './session'

const checkLogin = vi.fn(async () => false)
afterEach(() => void checkLogin.mockClear())

function answer(status: number, data: unknown) {
  Object.assign(session, { origin: 'https://service.example', token: 'a' })
  const request = vi.fn<AppBridge['request']>(async () => {
    if (!status) throw new Error('request:fail timeout')
    return { status, headers: {}, data }
  })
  Object.assign(appBridge, { request, checkLogin })
  return request
}

it('requests of the writing community go to the service address that the app has set, with the login of its user', async () => {
  const request = answer(500, { code: 200, data: { id: 7 } })
  expect(await writingV2Request('detail', { id: 7 })).toEqual({ id: 7 })
  expect(request.mock.calls[0]![0]).toMatchObject({
    url: 'https://service.example/api/writing_community.php',
    params: { action: 'detail', id: 7 },
    headers: { Authorization: 'Bearer a' },
  })
})

it.each([
  [200, { code: 403, msg: '已被禁言' }, '已被禁言', false],
  [200, { code: 403, msg: '' }, '操作失败', false],
  [404, '<h1>Not Found</h1>', '创作社区服务暂未开放', false],
  [500, { code: 500, msg: '服务器繁忙' }, '服务器繁忙', true],
  [0, undefined, '网络连接失败，请稍后重试', true],
  [200, '<h1>Bad Gateway</h1>', '网络连接失败，请稍后重试', true],
  [504, { code: 504, msg: 'upstream' }, '网络连接失败，请稍后重试', true],
])(
  'when a request ends with HTTP status %i and the body %j, the user reads "%s", and `isOutcomeUnknown` returns %s',
  async (status, data, message, mayBeDone) => {
    answer(status, data)
    const failure = await outcomeOf(writingV2Request('vote', {}, { id: 7 }))
    expect([failure.message, isOutcomeUnknown(failure)]).toEqual([message, mayBeDone])
    expect(checkLogin).not.toHaveBeenCalled()
  },
)

it('if the service replies with code 401, the app checks the login of a signed-in user, but not of a guest', async () => {
  answer(200, { code: 401, msg: '请先登录' })
  await expect(writingV2Request('list')).rejects.toMatchObject({ message: '请先登录' })
  expect(checkLogin).toHaveBeenCalledOnce()

  session.token = ''
  await expect(writingV2Request('list')).rejects.toMatchObject({ message: '请先登录' })
  expect(checkLogin).toHaveBeenCalledOnce()
})
