import { expect, it } from 'vitest'
import { networkText } from '@/api/failure-keywords'
import { creationErrorText } from './creation-error'

it.each([
  ['字数不足，请购买字包', '字数不足，请购买字包'],
  [{ msg: '内容违规', message: 'HTTP 400' }, '内容违规'],
  [new Error('已取消生成'), '已取消生成'],
  [{ msg: '' }, '操作失败'],
  [undefined, '操作失败'],
  ['HTTP 502: Bad Gateway', '操作失败'],
  ['504 Gateway Timeout', networkText],
  [{ message: 'connect ECONNREFUSED' }, networkText],
])('if creating a work fails with %o, the user sees "%s"', (error, text) =>
  expect(creationErrorText(error)).toMatch(text),
)
