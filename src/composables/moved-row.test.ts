import { expect, it } from 'vitest'
import { placeAfter, withMoved } from './moved-row'

it.each<[string, number, number, number]>([
  ['less than half a place', 1, 0.49, 1],
  ['a place and a half', 1, 80 / 52, 3],
  ['a little back', 3, -0.6, 2],
  ['beyond the first', 1, -7, 0],
  ['beyond the last', 1, 7, 4],
])('a row that is dragged %s', (_, start, places, place) => {
  expect(placeAfter(start, places, 5)).toBe(place)
})

it.each([
  [0, 2, 'bcad'],
  [3, 1, 'adbc'],
  [2, 2, 'abcd'],
])('moves a row from %i to %i', (from, to, order) => {
  expect(withMoved([...'abcd'], from, to).join('')).toBe(order)
})
