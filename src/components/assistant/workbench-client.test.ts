import { expect, test } from 'vitest'
import { replyDataOrThrow, WorkbenchError } from './workbench-client'

const unavailable = '连接暂不可用，请重试'

test.each<[string, number, unknown, unknown]>([
  ['a result', 200, { code: 200, data: { text: '好' } }, { text: '好' }],
  ['a result whose code is a text', 200, { code: '200', data: 1 }, 1],
  ['an empty result', 200, { code: 200, data: null }, null],
  ['a result with an HTTP error', 500, { code: 200, data: 1 }, 1],
  ['a reply without data', 200, { code: 200 }, [unavailable, false, 200]],
  ['an empty reply', 200, '', [unavailable, true, 200]],
  ['an HTML page', 502, '<html>', [unavailable, true, 502]],
  ['a timeout of the gateway', 504, { msg: 'upstream request timeout' }, [unavailable, true, 504]],
  ['a crash of the service', 500, 'Fatal error', [unavailable, true, 500]],
  ['a refusal without a text', 401, '', [unavailable, false, 401]],
  ['the reply that the job is running', 200, { code: 202, msg: '生成中' }, ['生成中', true, 202]],
  ['the reply that the service is busy', 200, { code: 503, msg: '繁忙' }, ['繁忙', true, 503]],
  ['a refusal because credits are missing', 503, { code: 503, msg: '字包不足' }, ['字包不足', false, 503]],
  ['a refusal with an HTTP error', 403, { msg: '无权' }, ['无权', false, 403]],
])(
  'the app gets the data, or knows whether the job may still be running, after %s',
  (_, status, data, expected) => {
    let outcome: unknown
    try {
      outcome = replyDataOrThrow({ status, data })
    } catch (failure) {
      const { message, canRecover, code } = failure as WorkbenchError
      outcome = [message, canRecover, code]
    }
    expect(outcome).toEqual(expected)
  },
)
