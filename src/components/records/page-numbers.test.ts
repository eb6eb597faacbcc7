import { expect, test } from 'vitest'
import { everyPage, fivePages, pagesWithGaps } from './page-numbers'

test.each([
  [everyPage, 2, 3, '1 2 3'],
  [fivePages, 2, 4, '1 2 3 4'],
  [fivePages, 1, 12, '1 2 3 4 5'],
  [fivePages, 6, 12, '4 5 6 7 8'],
  [fivePages, 11, 12, '8 9 10 11 12'],
  [fivePages, 12, 12, '8 9 10 11 12'],
  [pagesWithGaps, 1, 10, '1 2 3 4 5 6 7 8 9 10'],
  [pagesWithGaps, 5, 20, '1 2 3 4 5 6 7 8 9 10 ... 20'],
  [pagesWithGaps, 6, 20, '1 ... 2 3 4 5 6 7 8 9 10 11 ... 20'],
  [pagesWithGaps, 14, 20, '1 ... 10 11 12 13 14 15 16 17 18 19 ... 20'],
  [pagesWithGaps, 15, 20, '1 ... 11 12 13 14 15 16 17 18 19 20'],
])('%o for page %d of %d returns the page numbers %s', (numbers, page, last, bar) => {
  expect(numbers(page, last).join(' ')).toBe(bar)
})
