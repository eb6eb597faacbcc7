import { expect, test } from 'vitest'
import { hasDeclined } from './has-declined'

test.each([
  ['a reason without data is a refusal', { code: 0, msg: '请先完成作品' }, true],
  ['a message and data is a success', { code: 0, msg: '申请已提交', need_sign: 1 }, false],
  ['a message that contains 未验证成功 is a refusal', { code: 0, msg: '银行卡未验证成功' }, true],
  ['a message that only says 提交成功 is a success', { code: 0, msg: '提交成功' }, false],
  ['no other field is a success', { code: 0 }, false],
])('code 0 with %s', (_, reply, isRefusal) => expect(hasDeclined(reply)).toBe(isRefusal))
