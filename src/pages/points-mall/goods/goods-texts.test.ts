import { expect, test } from 'vitest'
import { remainingText } from './goods-texts'

const goods = { id: 1, name: '', points_cost: 1 }

test.each([
  ['is shown as unlimited if the app has no data about the goods', undefined, '不限'],
  ['is 0 for physical goods that are out of stock', { ...goods, goods_type: 'physical', stock: 0 }, '0 件'],
  [
    'is the number in stock for physical goods, whatever total supply the service sends',
    { ...goods, goods_type: 'physical', stock: 12, total_supply: 5 },
    '12 件',
  ],
  [
    'is shown as unlimited for virtual goods without a total supply',
    { ...goods, goods_type: 'virtual_gugu', total_supply: 0, exchanged_count: 8 },
    '不限',
  ],
  [
    'is 0, not negative, if users have received more virtual goods than the total supply',
    { ...goods, goods_type: 'virtual_style', total_supply: 100, exchanged_count: 120 },
    '0 份',
  ],
  [
    'is the whole supply as long as no user has received any of these virtual goods',
    { ...goods, goods_type: 'virtual_style', total_supply: 100 },
    '100 份',
  ],
])('the number of remaining goods in the points mall %s', (_, row, text) => {
  expect(remainingText(row)).toBe(text)
})
