import { expect, test } from 'vitest'
import { replyDataOrThrow, WorkbenchError } from './workbench-client'

const unavailable = '连接暂不可用，请重试'

test.each<[string, number, unknown, unknown]>([
  ['returns its result', 200, { code: 200, data: { text: '好' } }, { text: '好' }],
  ['returns its result even if the reply has its code as a text', 200, { code: '200', data: 1 }, 1],
  ['may return an empty result', 200, { code: 200, data: null }, null],
  ['returns its result even if the reply is marked as an HTTP error', 500, { code: 200, data: 1 }, 1],
  ['has failed if the reply reports a success without data', 200, { code: 200 }, [unavailable, false, 200]],
  ['may still be running after an empty reply', 200, '', [unavailable, true, 200]],
  ['may still be running after an HTML page instead of a reply', 502, '<html>', [unavailable, true, 502]],
  [
    'may still be running after a timeout of the gateway',
    504,
    { msg: 'upstream request timeout' },
    [unavailable, true, 504],
  ],
  ['may still be running after a crash of the service', 500, 'Fatal error', [unavailable, true, 500]],
  ['has failed if the service refuses it without a reason', 401, '', [unavailable, false, 401]],
  ['is still running if the service says so', 200, { code: 202, msg: '生成中' }, ['生成中', true, 202]],
  [
    'may still be running if the service replies that it is too busy',
    200,
    { code: 503, msg: '繁忙' },
    ['繁忙', true, 503],
  ],
  [
    'has failed if the user has too few credits',
    503,
    { code: 503, msg: '字包不足' },
    ['字包不足', false, 503],
  ],
  ['has failed if the service refuses it with an HTTP error', 403, { msg: '无权' }, ['无权', false, 403]],
])('a job of the writing assistant %s', (_, status, data, expected) => {
  let outcome: unknown
  try {
    outcome = replyDataOrThrow({ status, data })
  } catch (failure) {
    const { message, canRecover, code } = failure as WorkbenchError
    outcome = [message, canRecover, code]
  }
  expect(outcome).toEqual(expected)
})
