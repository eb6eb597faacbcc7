import { expect, test } from 'vitest'
import { hasDeclined } from './has-declined'

test.each([
  ['a reason alone', { code: 0, msg: '请先完成作品' }, true],
  ['a reason beside whatever was asked for', { code: 0, msg: '申请已提交', need_sign: 1 }, false],
  ['what has not succeeded', { code: 0, msg: '银行卡未验证成功' }, true],
  ['success', { code: 0, msg: '提交成功' }, false],
  ['nothing else', { code: 0 }, false],
])('0 beside %s', (_, reply, isNo) => expect(hasDeclined(reply)).toBe(isNo))
