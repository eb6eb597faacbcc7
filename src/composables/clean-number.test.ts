import { expect, it } from 'vitest'
import { cleanPhoneNumber } from './clean-number'

it.each([
  ['the country code +86, blanks and hyphens are removed', '+86 138-0000 0000', '13800000000'],
  ['the country code 0086 is removed', '008613800000000', '13800000000'],
  ['the country code 86 is removed even without a +', '86 138 0000 0000', '13800000000'],
  [
    'invisible characters of a copied number are removed',
    '\u202a+86\u00a0138\u20110000\u20110000\u202c',
    '13800000000',
  ],
  ['the digits 86 in the middle of the number stay', '13886138000', '13886138000'],
  // The + stays, because 16505551234 would look like a Chinese mobile number. The + counts as one of the 11
  // characters, so the last digit is cut off.
  [
    'a foreign number keeps its +, which counts as one of the 11 characters that the field accepts',
    '+1 650 555 1234',
    '+1650555123',
  ],
])('when the user types or pastes a phone number, %s', (_, typed, shown) =>
  expect(cleanPhoneNumber(typed)).toBe(shown),
)
