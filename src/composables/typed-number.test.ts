import { expect, it } from 'vitest'
import { typedPhone } from './typed-number'

it.each([
  ['+86 138-0000 0000', '13800000000'],
  ['008613800000000', '13800000000'],
  ['86 138 0000 0000', '13800000000'],
  ['\u202a+86\u00a0138\u20110000\u20110000\u202c', '13800000000'],
  ['13886138000', '13886138000'],
  // Without its mark it would be somebody's number here.
  ['+1 650 555 1234', '+1650555123'],
])('the phone number %j is typed as %s', (typed, shown) => expect(typedPhone(typed)).toBe(shown))
