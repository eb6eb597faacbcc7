import { expect, it } from 'vitest'
import { cleanPhoneNumber } from './clean-number'

it.each([
  ['+86 138-0000 0000', '13800000000'],
  ['008613800000000', '13800000000'],
  ['86 138 0000 0000', '13800000000'],
  ['\u202a+86\u00a0138\u20110000\u20110000\u202c', '13800000000'],
  ['13886138000', '13886138000'],
  // The + stays, because 16505551234 would look like a Chinese mobile number. The + counts as one of the 11
  // characters, so the last digit is cut off.
  ['+1 650 555 1234', '+1650555123'],
])('typing or pasting the phone number %j enters %s', (typed, shown) =>
  expect(cleanPhoneNumber(typed)).toBe(shown),
)
