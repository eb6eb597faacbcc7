import { expect, test } from 'vitest'
import { isNotRefused, hasRequestedData, refusalReason } from './outcomes'
import { createApiError } from './request-client'

const refusal = { code: 400, msg: '名称已存在' }
const reason = refusal.msg
const lost = createApiError({ message: '您的网络遇到问题', isReplyLost: true })

test.each<[string, any, boolean, string]>([
  ['successful if the service replies with the code 200', { code: 200 }, true, '失败'],
  ['successful if the service replies with data, but without a code', { like_count: 3 }, true, '失败'],
  ['failed after a refusal, and the user sees the reason of the service', refusal, false, reason],
  [
    'failed after a refusal with an HTTP error status, and the user sees the reason of the service',
    createApiError({ ...refusal, message: reason }),
    false,
    reason,
  ],
  [
    'failed after a refusal without a readable reason, and the user sees a general message',
    createApiError({ message: 'HTTP 400', response: { status: 400 } }),
    false,
    '失败',
  ],
  [
    'failed if the reply is an error page, and the user sees a general message',
    '<html>维护中',
    false,
    '失败',
  ],
  ['failed if the reply is empty, and the user sees a general message', null, false, '失败'],
  ['failed if the connection was lost, and the user sees a general message', lost, false, '失败'],
])('a request counts as %s', (_, outcome, notRefused, text) => {
  expect([isNotRefused(outcome), refusalReason(outcome, '失败')]).toEqual([notRefused, text])
})

test.each<[string, any, boolean]>([
  ['the success code 200', { code: 200 }, true],
  ['code 0 with data', { code: '0', msg: '获取成功', data: { days: [] } }, true],
  ['code 0 and a field that contains data', { code: 0, today_signed: false }, true],
  ['code 0 with an empty list and a success message', { code: 0, msg: '获取成功', data: [] }, true],
  ['code 0 with a message and an empty list next to it', { code: 0, msg: '暂无记录', list: [] }, true],
  ['code 0 with a message and a record', { code: 0, msg: '待实名核验', data: { verify_status: 0 } }, true],
  ['code 0 with a message and a total', { code: 0, msg: '暂无记录', total: 0 }, true],
  ['code 0 with a message and an empty record', { code: 0, msg: '请先登录', data: {} }, false],
  [
    'code 0 with an empty list and a success message in English',
    { code: 0, msg: 'Get list success', data: [] },
    true,
  ],
  ['code 0 with a success message that begins with 请', { code: 0, msg: '请求成功', data: [] }, true],
  [
    'code 0 and a success message that contains 请 (please), which is typical of refusals',
    { code: 0, msg: '申请成功！', data: [] },
    true,
  ],
  ['code 0 with a message that asks the user to log in', { code: 0, msg: '请先登录成功', data: [] }, false],
  ['code 0 with an English refusal and a time', { code: 0, msg: 'Please login', time: 1766 }, false],
  ['code 0 with a refusal and a time', { code: 0, msg: '请先登录', data: null, time: 1766 }, false],
  ['code 0 with a message that something has not succeeded', { code: 0, msg: '您还没有实名认证成功' }, false],
  ['code 0 with data, but success: false', { code: 0, success: false, data: { days: [] } }, false],
  ['an error code with data', { code: 403, data: { days: [] } }, false],
  ['an error page', '<html>维护中', false],
])('if the service replies with %s (%j), `hasRequestedData` returns %s', (_, outcome, hasData) =>
  expect(hasRequestedData(outcome)).toBe(hasData),
)
