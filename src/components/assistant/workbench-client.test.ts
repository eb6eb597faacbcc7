import { expect, test } from 'vitest'
import { judgeReply, WorkbenchError } from './workbench-client'

const unavailable = '连接暂不可用，请重试'

test.each<[string, number, unknown, unknown]>([
  ['a result', 200, { code: 200, data: { text: '好' } }, { text: '好' }],
  ['a code as text', 200, { code: '200', data: 1 }, 1],
  ['no result', 200, { code: 200, data: null }, null],
  ['a result under a failed status', 500, { code: 200, data: 1 }, 1],
  ['a body without data', 200, { code: 200 }, [unavailable, false, 200]],
  ['an empty body', 200, '', [unavailable, true, 200]],
  ['HTML', 502, '<html>', [unavailable, true, 502]],
  ['a gateway', 504, { msg: 'upstream request timeout' }, [unavailable, true, 504]],
  ['a crash', 500, 'Fatal error', [unavailable, true, 500]],
  ['a bare refusal', 401, '', [unavailable, false, 401]],
  ['a running job', 200, { code: 202, msg: '生成中' }, ['生成中', true, 202]],
  ['a busy service', 200, { code: 503, msg: '繁忙' }, ['繁忙', true, 503]],
  ['an empty balance', 503, { code: 503, msg: '字包不足' }, ['字包不足', false, 503]],
  ['a refusal by status', 403, { msg: '无权' }, ['无权', false, 403]],
])('%s', (_, status, data, expected) => {
  let outcome: unknown
  try {
    outcome = judgeReply({ status, data })
  } catch (failure) {
    const { message, canRecover, code } = failure as WorkbenchError
    outcome = [message, canRecover, code]
  }
  expect(outcome).toEqual(expected)
})
