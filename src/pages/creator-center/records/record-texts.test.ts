import { expect, test } from 'vitest'
import { recordTexts } from './record-texts'

test.each([
  [
    'a refund in the list of income is shown as a loss',
    'income',
    { change_name: '退款', delta: -3.5, amount: 9 },
    { title: '退款', change: '-3.50', isLoss: true },
  ],
  [
    'income without a name is shown with its type and two decimal places',
    'income',
    { change_type: 'unlock', amount: '2.4' },
    { title: 'unlock', change: '+2.40', isLoss: false },
  ],
  [
    'gained experience is shown with a plus sign',
    'exp',
    { change_name: '发布', change_value: 10 },
    { change: '+10' },
  ],
  [
    'a change of points that is not a number is shown as +0',
    'points',
    { change_name: '发布', delta: 'x' },
    { change: '+0' },
  ],
  [
    'a withdrawal of money is shown with its amount and status',
    'withdraw',
    { amount: '120.00', status_text: '审核中' },
    { title: '提现 ¥120.00（审核中）', note: '结算周期 —' },
  ],
] as const)('in the creator center, %s', (_, kind, record, texts) => {
  expect(recordTexts(kind, record)).toMatchObject(texts)
})
