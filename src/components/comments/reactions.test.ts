import { expect, it, vi } from 'vitest'
import { replyOrAlert, applyLike } from './reactions'

const alerts = vi.hoisted(() => vi.fn())
vi.mock('@/shell/dialogs', () => ({ showAlert: alerts }))

const failed = Promise.reject({ message: 'HTTP 500' })
failed.catch(() => {})

it.each([
  ['a plain yes', { code: 200, msg: '操作成功' }, undefined],
  ['a reply without a verdict', { data: { like_count: 3 } }, undefined],
  ['a no', { code: 403, msg: '已被禁言' }, '已被禁言'],
  ['a no within the data', { data: { code: 403, message: '已被禁言' } }, '已被禁言'],
  ['a no that says 0', { code: 0, data: {} }, '请重试'],
  ['a web page in place of a reply', '<html>', '请重试'],
  ['nothing in place of a reply', null, '请重试'],
  ['no answer', failed, '失败'],
])('%s', async (_, reply, told) => {
  alerts.mockClear()
  const said = await replyOrAlert(Promise.resolve(reply as any), '失败', '请重试')
  expect(Boolean(said)).toBe(!told)
  expect(alerts.mock.calls).toEqual(told ? [[told]] : [])
})

it.each([
  [{ is_liked: true, like_count: 1 }, {}, { is_liked: false, like_count: 0 }],
  [{}, {}, { is_liked: true, like_count: 1 }],
  [{ is_liked: 0, like_count: '5' }, {}, { is_liked: true, like_count: 6 }],
  [{ like_count: 5 }, { is_liked: false, like_count: 9 }, { is_liked: false, like_count: 9 }],
])('a like turns %j with %j into %j', (item, reply, expected) => {
  applyLike(item as any, reply)
  expect(item).toEqual(expected)
})
