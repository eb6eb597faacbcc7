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
  ['successful if the reply has the success code 200', { code: 200 }, true],
  [
    'successful if the reply has the code 0, but contains data',
    { code: '0', msg: '获取成功', data: { days: [] } },
    true,
  ],
  [
    'successful if the reply has the code 0, but tells whether the user has signed in today',
    { code: 0, today_signed: false },
    true,
  ],
  [
    'successful if an empty list arrives with the code 0 and a success message',
    { code: 0, msg: '获取成功', data: [] },
    true,
  ],
  [
    'successful if an empty list arrives with the code 0 and the message that there are no records',
    { code: 0, msg: '暂无记录', list: [] },
    true,
  ],
  [
    'successful if the state of an identity check arrives with the code 0 and a message',
    { code: 0, msg: '待实名核验', data: { verify_status: 0 } },
    true,
  ],
  [
    'successful if the reply has the code 0, but says that there are 0 records',
    { code: 0, msg: '暂无记录', total: 0 },
    true,
  ],
  [
    'failed if the service asks the user to log in and sends an empty record',
    { code: 0, msg: '请先登录', data: {} },
    false,
  ],
  [
    'successful if an empty list arrives with the code 0 and a success message in English',
    { code: 0, msg: 'Get list success', data: [] },
    true,
  ],
  [
    'successful if the success message begins with 请 (please), as many refusals do',
    { code: 0, msg: '请求成功', data: [] },
    true,
  ],
  [
    'successful if the success message contains 请 (please) in the middle of a word',
    { code: 0, msg: '申请成功！', data: [] },
    true,
  ],
  [
    'failed if the service asks the user to log in, even if its message ends with 成功 (success)',
    { code: 0, msg: '请先登录成功', data: [] },
    false,
  ],
  [
    'failed if the service asks the user in English to log in',
    { code: 0, msg: 'Please login', time: 1766 },
    false,
  ],
  [
    'failed if the service asks the user to log in, even if the reply also contains the current time',
    { code: 0, msg: '请先登录', data: null, time: 1766 },
    false,
  ],
  [
    'failed if the service says that the user has not passed the identity check',
    { code: 0, msg: '您还没有实名认证成功' },
    false,
  ],
  [
    'failed if the reply contains data, but is marked as unsuccessful',
    { code: 0, success: false, data: { days: [] } },
    false,
  ],
  ['failed if the reply contains data, but also an error code', { code: 403, data: { days: [] } }, false],
  ['failed if the reply is an error page', '<html>维护中', false],
])('a request that loads data counts as %s', (_, outcome, hasData) =>
  expect(hasRequestedData(outcome)).toBe(hasData),
)
