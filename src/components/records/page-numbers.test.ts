import { expect, test } from 'vitest'
import { allPageNumbers, fivePageNumbers, pageNumbersWithGaps } from './page-numbers'

test.each([
  ['without a limit shows the numbers of all pages', allPageNumbers, 2, 3, '1 2 3'],
  ['of five numbers shows only four if there are no more pages', fivePageNumbers, 2, 4, '1 2 3 4'],
  [
    'of five numbers begins with page 1 when the user is on the first page',
    fivePageNumbers,
    1,
    12,
    '1 2 3 4 5',
  ],
  ['of five numbers has the current page in its middle', fivePageNumbers, 6, 12, '4 5 6 7 8'],
  [
    'of five numbers ends with the last page when the user is on the page before it',
    fivePageNumbers,
    11,
    12,
    '8 9 10 11 12',
  ],
  ['of five numbers ends with the last page when the user is on it', fivePageNumbers, 12, 12, '8 9 10 11 12'],
  [
    'that leaves out distant pages shows all pages if there are only ten',
    pageNumbersWithGaps,
    1,
    10,
    '1 2 3 4 5 6 7 8 9 10',
  ],
  [
    'that leaves out distant pages shows pages 1 to 10 and the last page when the user is on page 5 of 20',
    pageNumbersWithGaps,
    5,
    20,
    '1 2 3 4 5 6 7 8 9 10 ... 20',
  ],
  [
    'that leaves out distant pages shows pages 2 to 11 between the first and the last page when the user is on page 6 of 20',
    pageNumbersWithGaps,
    6,
    20,
    '1 ... 2 3 4 5 6 7 8 9 10 11 ... 20',
  ],
  [
    'that leaves out distant pages shows pages 10 to 19 between the first and the last page when the user is on page 14 of 20',
    pageNumbersWithGaps,
    14,
    20,
    '1 ... 10 11 12 13 14 15 16 17 18 19 ... 20',
  ],
  [
    'that leaves out distant pages shows page 1 and the last ten pages when the user is on page 15 of 20',
    pageNumbersWithGaps,
    15,
    20,
    '1 ... 11 12 13 14 15 16 17 18 19 20',
  ],
])('a page bar %s', (_, numbers, page, last, bar) => {
  expect(numbers(page, last).join(' ')).toBe(bar)
})
