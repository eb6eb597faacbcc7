import { expect, test } from 'vitest'
import { networkText } from '@/api/failure-keywords'
import { failureMessage, failureToast } from './wizard-failure'

const sensitive = '内容包含敏感信息，请检查修改后重试'

test.each([
  [{ msg: '输入文本可能包含敏感信息' }, sensitive],
  [{ message: 'the input contains sensitive information' }, sensitive],
  [new TypeError('Failed to fetch'), networkText],
  ['请求超时', networkText],
  ['HTTP 504: Gateway Timeout', networkText],
  ['HTTP 500: Internal Server Error', '创建失败'],
  [{ error: '今日次数已用完' }, '今日次数已用完'],
  [undefined, '创建失败'],
])('if creating a short story fails with %j, the user reads "%s"', (failure, expected) => {
  expect(failureToast(failureMessage(failure), '创建失败').title).toBe(expected)
})
