import { expect, test } from 'vitest'
import { remainingText } from './goods-texts'

const goods = { id: 1, name: '', points_cost: 1 }

test.each([
  [undefined, '不限'],
  [{ ...goods, goods_type: 'physical', stock: 0 }, '0 件'],
  [{ ...goods, goods_type: 'physical', stock: 12, total_supply: 5 }, '12 件'],
  [{ ...goods, goods_type: 'virtual_gugu', total_supply: 0, exchanged_count: 8 }, '不限'],
  [{ ...goods, goods_type: 'virtual_style', total_supply: 100, exchanged_count: 120 }, '0 份'],
  [{ ...goods, goods_type: 'virtual_style', total_supply: 100 }, '100 份'],
])('the remaining stock of %o is shown as %s', (row, text) => {
  expect(remainingText(row)).toBe(text)
})
