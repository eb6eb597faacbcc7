import { expect, it, vi } from 'vitest'
import { request } from '@/platform/http'
import { minorModeRequest } from './client'

vi.mock('@/platform/http', () => ({ request: vi.fn() }))

it.each<[string, number, unknown, object]>([
  ['succeeds after a normal reply', 200, { code: 200, data: null }, { code: 200 }],
  ['fails with a network error after an empty reply', 200, '', { code: -1, msg: '网络请求失败' }],
  [
    'fails with a network error if a hotel Wi-Fi replies with its login page',
    200,
    '<html>请登录 Wi-Fi',
    { code: -1, msg: '网络请求失败' },
  ],
  [
    'fails with the reason of the service after a refusal',
    403,
    { code: 403, msg: '密码错误' },
    { code: 403, msg: '密码错误' },
  ],
  [
    'fails with the HTTP status after a server error',
    500,
    { msg: '数据库错误' },
    { code: 500, msg: 'HTTP 500' },
  ],
])('checking the password of a guardian %s', async (_, status, data, reply) => {
  vi.mocked(request).mockResolvedValue({ status, data, headers: {} })
  expect(await minorModeRequest('POST', 'verify_password', { password: '1' })).toMatchObject(reply)
})
