import { expect, it } from 'vitest'
import { indexAfterDrag, withRowMoved } from './reorder'

it.each<[string, number, number, number]>([
  ['over less than half a row stays where it is', 1, 0.49, 1],
  ['down over a row and a half moves down by two rows', 1, 80 / 52, 3],
  ['up over more than half a row moves up by one row', 3, -0.6, 2],
  ['above the first row becomes the first', 1, -7, 0],
  ['below the last row becomes the last', 1, 7, 4],
])('a row that is dragged %s', (_, start, rowsCrossed, index) => {
  expect(indexAfterDrag(start, rowsCrossed, 5)).toBe(index)
})

it.each([
  [0, 2, 'bcad'],
  [3, 1, 'adbc'],
  [2, 2, 'abcd'],
])('moving a letter of "abcd" from index %i to index %i gives "%s"', (from, to, order) => {
  expect(withRowMoved([...'abcd'], from, to).join('')).toBe(order)
})
