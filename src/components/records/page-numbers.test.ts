import { expect, test } from 'vitest'
import { allPageNumbers, fivePageNumbers, pageNumbersWithGaps } from './page-numbers'

test.each([
  [allPageNumbers, 2, 3, '1 2 3'],
  [fivePageNumbers, 2, 4, '1 2 3 4'],
  [fivePageNumbers, 1, 12, '1 2 3 4 5'],
  [fivePageNumbers, 6, 12, '4 5 6 7 8'],
  [fivePageNumbers, 11, 12, '8 9 10 11 12'],
  [fivePageNumbers, 12, 12, '8 9 10 11 12'],
  [pageNumbersWithGaps, 1, 10, '1 2 3 4 5 6 7 8 9 10'],
  [pageNumbersWithGaps, 5, 20, '1 2 3 4 5 6 7 8 9 10 ... 20'],
  [pageNumbersWithGaps, 6, 20, '1 ... 2 3 4 5 6 7 8 9 10 11 ... 20'],
  [pageNumbersWithGaps, 14, 20, '1 ... 10 11 12 13 14 15 16 17 18 19 ... 20'],
  [pageNumbersWithGaps, 15, 20, '1 ... 11 12 13 14 15 16 17 18 19 20'],
])('%o for page %d of %d returns the page numbers %s', (numbers, page, last, bar) => {
  expect(numbers(page, last).join(' ')).toBe(bar)
})
