import { expect, test } from 'vitest'
import { replyDataOrThrow, WorkbenchError } from './workbench-client'

const unavailable = '连接暂不可用，请重试'

test.each<[string, number, unknown, unknown]>([
  [
    'a successful reply, the assistant uses the result',
    200,
    { code: 200, data: { text: '好' } },
    { text: '好' },
  ],
  [
    'a successful reply whose status code is a text instead of a number, the assistant uses the result',
    200,
    { code: '200', data: 1 },
    1,
  ],
  [
    'a successful reply with an empty result, this does not count as an error',
    200,
    { code: 200, data: null },
    null,
  ],
  [
    'a successful reply that is marked as an HTTP error, the assistant uses the result',
    500,
    { code: 200, data: 1 },
    1,
  ],
  [
    'a reply that reports success but contains no result, the job counts as failed',
    200,
    { code: 200 },
    [unavailable, false, 200],
  ],
  ['an empty reply, the job does not count as failed yet', 200, '', [unavailable, true, 200]],
  [
    'a web page in place of a reply, the job does not count as failed yet',
    502,
    '<html>',
    [unavailable, true, 502],
  ],
  [
    'a message that the request took too long, the job does not count as failed yet',
    504,
    { msg: 'upstream request timeout' },
    [unavailable, true, 504],
  ],
  [
    'a message that the service has crashed, the job does not count as failed yet',
    500,
    'Fatal error',
    [unavailable, true, 500],
  ],
  ['a refusal without a reason, the job counts as failed', 401, '', [unavailable, false, 401]],
  [
    'a message that the job is still running, the job does not count as failed',
    200,
    { code: 202, msg: '生成中' },
    ['生成中', true, 202],
  ],
  [
    'a message that the service is too busy, the job does not count as failed yet',
    200,
    { code: 503, msg: '繁忙' },
    ['繁忙', true, 503],
  ],
  [
    'a message that the user has too few credits, the job counts as failed',
    503,
    { code: 503, msg: '字包不足' },
    ['字包不足', false, 503],
  ],
  ['a refusal with a reason, the job counts as failed', 403, { msg: '无权' }, ['无权', false, 403]],
])('if the service answers a job of the writing assistant with %s', (_, status, data, expected) => {
  let outcome: unknown
  try {
    outcome = replyDataOrThrow({ status, data })
  } catch (failure) {
    const { message, canRecover, code } = failure as WorkbenchError
    outcome = [message, canRecover, code]
  }
  expect(outcome).toEqual(expected)
})
