import { expect, it, vi } from 'vitest'
import { serviceReplyOrAlert, applyLike } from './reactions'

const alerts = vi.hoisted(() => vi.fn())
vi.mock('@/shell/dialogs', () => ({ showAlert: alerts }))

const failed = Promise.reject({ message: 'HTTP 500' })
failed.catch(() => {})

it.each([
  ['no alert appears if the service replies with the code 200', { code: 200, msg: '操作成功' }, undefined],
  [
    'no alert appears if the service replies with data, but without a code',
    { data: { like_count: 3 } },
    undefined,
  ],
  ['an alert shows the reason if the service refuses', { code: 403, msg: '已被禁言' }, '已被禁言'],
  [
    'an alert shows the reason if the service refuses inside the data of its reply',
    { data: { code: 403, message: '已被禁言' } },
    '已被禁言',
  ],
  ['the app asks the user to retry if the service refuses without a reason', { code: 0, data: {} }, '请重试'],
  ['the app asks the user to retry if the service replies with a web page', '<html>', '请重试'],
  ['the app asks the user to retry if the service sends an empty reply', null, '请重试'],
  ['an error message appears if the request fails', failed, '失败'],
])('when the user likes or comments on something, %s', async (_, reply, alertText) => {
  alerts.mockClear()
  const fields = await serviceReplyOrAlert(Promise.resolve(reply as any), '失败', '请重试')
  expect(Boolean(fields)).toBe(!alertText)
  expect(alerts.mock.calls).toEqual(alertText ? [[alertText]] : [])
})

it.each([
  [{ is_liked: true, like_count: 1 }, {}, { is_liked: false, like_count: 0 }],
  [{}, {}, { is_liked: true, like_count: 1 }],
  [{ is_liked: 0, like_count: '5' }, {}, { is_liked: true, like_count: 6 }],
  [{ like_count: 5 }, { is_liked: false, like_count: 9 }, { is_liked: false, like_count: 9 }],
])(
  'a tap on the like button of the comment %j, with the reply %j of the service, changes the comment to %j',
  (item, reply, expected) => {
    applyLike(item as any, reply)
    expect(item).toEqual(expected)
  },
)
