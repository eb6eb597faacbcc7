import { expect, it, vi } from 'vitest'
import { replyOrAlert, applyLike } from './reactions'

const alerts = vi.hoisted(() => vi.fn())
vi.mock('@/shell/dialogs', () => ({ showAlert: alerts }))

const failed = Promise.reject({ message: 'HTTP 500' })
failed.catch(() => {})

it.each([
  ['success with code 200', { code: 200, msg: '操作成功' }, undefined],
  ['a reply without a code', { data: { like_count: 3 } }, undefined],
  ['a refusal', { code: 403, msg: '已被禁言' }, '已被禁言'],
  ['a refusal inside the data', { data: { code: 403, message: '已被禁言' } }, '已被禁言'],
  ['a refusal with code 0', { code: 0, data: {} }, '请重试'],
  ['a web page instead of a reply', '<html>', '请重试'],
  ['an empty reply', null, '请重试'],
  ['no reply', failed, '失败'],
])('a request shows an alert only if it has failed: %s', async (_, reply, alertText) => {
  alerts.mockClear()
  const fields = await replyOrAlert(Promise.resolve(reply as any), '失败', '请重试')
  expect(Boolean(fields)).toBe(!alertText)
  expect(alerts.mock.calls).toEqual(alertText ? [[alertText]] : [])
})

it.each([
  [{ is_liked: true, like_count: 1 }, {}, { is_liked: false, like_count: 0 }],
  [{}, {}, { is_liked: true, like_count: 1 }],
  [{ is_liked: 0, like_count: '5' }, {}, { is_liked: true, like_count: 6 }],
  [{ like_count: 5 }, { is_liked: false, like_count: 9 }, { is_liked: false, like_count: 9 }],
])('liking or unliking %j with the reply %j results in %j', (item, reply, expected) => {
  applyLike(item as any, reply)
  expect(item).toEqual(expected)
})
