import { expect, test } from 'vitest'
import { recordTexts } from './record-texts'

test.each([
  [
    'income',
    { change_name: '退款', delta: -3.5, amount: 9 },
    { title: '退款', change: '-3.50', isLoss: true },
  ],
  ['income', { change_type: 'unlock', amount: '2.4' }, { title: 'unlock', change: '+2.40', isLoss: false }],
  ['exp', { change_name: '发布', change_value: 10 }, { change: '+10' }],
  ['points', { change_name: '发布', delta: 'x' }, { change: '+0' }],
  [
    'withdraw',
    { amount: '120.00', status_text: '审核中' },
    { title: '提现 ¥120.00（审核中）', note: '结算周期 —' },
  ],
] as const)(
  'the creator center lists changes of experience, points and money: a record of the type "%s" with the data %o gets texts that include %o',
  (kind, record, texts) => {
    expect(recordTexts(kind, record)).toMatchObject(texts)
  },
)
