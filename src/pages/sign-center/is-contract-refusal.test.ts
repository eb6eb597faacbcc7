import { expect, test } from 'vitest'
import { isContractRefusal } from './is-contract-refusal'

test.each([
  ['is a refusal if it contains only a message with a reason', { code: 0, msg: '请先完成作品' }, true],
  ['is a success if it contains a message and data', { code: 0, msg: '申请已提交', need_sign: 1 }, false],
  ['is a refusal if its message contains 未验证成功', { code: 0, msg: '银行卡未验证成功' }, true],
  ['is a success if its message only says 提交成功', { code: 0, msg: '提交成功' }, false],
  ['is a success if it has no other field', { code: 0 }, false],
])(
  'if the service answers a request about an author contract with code 0, the answer %s',
  (_, reply, isRefusal) => expect(isContractRefusal(reply)).toBe(isRefusal),
)
