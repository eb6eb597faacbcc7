import { expect, it, vi } from 'vitest'
import { request } from '@/platform/http'
import { minorModeRequest } from './client'

vi.mock('@/platform/http', () => ({ request: vi.fn() }))

it.each<[string, number, unknown, object]>([
  ['a normal reply', 200, { code: 200, data: null }, { code: 200 }],
  ['an empty reply', 200, '', { code: -1, msg: '网络请求失败' }],
  ['the login page of a hotel Wi-Fi', 200, '<html>请登录 Wi-Fi', { code: -1, msg: '网络请求失败' }],
  ['a refusal', 403, { code: 403, msg: '密码错误' }, { code: 403, msg: '密码错误' }],
  ['a server error', 500, { msg: '数据库错误' }, { code: 500, msg: 'HTTP 500' }],
])('the password check of a guardian returns a code and a message for %s', async (_, status, data, reply) => {
  vi.mocked(request).mockResolvedValue({ status, data, headers: {} })
  expect(await minorModeRequest('POST', 'verify_password', { password: '1' })).toMatchObject(reply)
})
