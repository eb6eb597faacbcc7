import { expect, test } from 'vitest'
import { isNotRefused, hasRequestedData, refusalReason } from './outcomes'
import { createApiError } from './request-client'

const refusal = { code: 400, msg: '名称已存在' }
const told = refusal.msg
const lost = createApiError({ message: '您的网络遇到问题', isReplyLost: true })

test.each<[string, any, boolean, string]>([
  ['a yes', { code: 200 }, true, '失败'],
  ['a reply without a verdict', { like_count: 3 }, true, '失败'],
  ['a no', refusal, false, told],
  ['a no by the status', createApiError({ ...refusal, message: told }), false, told],
  [
    'a no in technical words',
    createApiError({ message: 'HTTP 400', response: { status: 400 } }),
    false,
    '失败',
  ],
  ['an error page', '<html>维护中', false, '失败'],
  ['nothing', null, false, '失败'],
  ['a lost connection', lost, false, '失败'],
])('%s', (_, outcome, agrees, text) => {
  expect([isNotRefused(outcome), refusalReason(outcome, '失败')]).toEqual([agrees, text])
})

test.each<[string, any, boolean]>([
  ['a yes', { code: 200 }, true],
  ['0 beside the answer', { code: '0', msg: '获取成功', data: { days: [] } }, true],
  ['0 where the answer is the reply itself', { code: 0, today_signed: false }, true],
  ['0 beside an empty list that was found', { code: 0, msg: '获取成功', data: [] }, true],
  ['0 beside a reason and a list', { code: 0, msg: '暂无记录', list: [] }, true],
  ['0 beside a reason and a record', { code: 0, msg: '待实名核验', data: { verify_status: 0 } }, true],
  ['0 beside a reason and a sum', { code: 0, msg: '暂无记录', total: 0 }, true],
  ['0 beside a reason', { code: 0, msg: '请先登录', data: {} }, false],
  ['0 beside an empty list, in English', { code: 0, msg: 'Get list success', data: [] }, true],
  ['0 beside a success that begins like a plea', { code: 0, msg: '请求成功', data: [] }, true],
  ['0 beside an application that went well', { code: 0, msg: '申请成功！', data: [] }, true],
  ['0 beside a plea', { code: 0, msg: '请先登录成功', data: [] }, false],
  ['0 beside a reason in English and its time', { code: 0, msg: 'Please login', time: 1766 }, false],
  ['0 beside a reason and its time', { code: 0, msg: '请先登录', data: null, time: 1766 }, false],
  ['0 beside a reason that denies', { code: 0, msg: '您还没有实名认证成功' }, false],
  ['0 beside a clear no', { code: 0, success: false, data: { days: [] } }, false],
  ['any other code beside an answer', { code: 403, data: { days: [] } }, false],
  ['an error page', '<html>维护中', false],
])('what is asked for is told by %s: %j', (_, outcome, isTold) =>
  expect(hasRequestedData(outcome)).toBe(isTold),
)
