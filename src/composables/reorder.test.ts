import { expect, it } from 'vitest'
import { indexAfterDrag, withRowMoved } from './reorder'

it.each<[string, number, number, number]>([
  ['over less than half a row', 1, 0.49, 1],
  ['over a row and a half', 1, 80 / 52, 3],
  ['back over half a row', 3, -0.6, 2],
  ['above the first row', 1, -7, 0],
  ['below the last row', 1, 7, 4],
])('finds the new index of a row that is dragged %s', (_, start, rowsCrossed, index) => {
  expect(indexAfterDrag(start, rowsCrossed, 5)).toBe(index)
})

it.each([
  [0, 2, 'bcad'],
  [3, 1, 'adbc'],
  [2, 2, 'abcd'],
])('moves a row from %i to %i', (from, to, order) => {
  expect(withRowMoved([...'abcd'], from, to).join('')).toBe(order)
})
