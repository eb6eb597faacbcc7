import { expect, it } from 'vitest'
import { readStoredText } from './read-stored-text'

it.each([
  ['甲*乙\n\n\n\n\n丙', '甲 乙\n\n丙'],
  ['一\r\n二\r三', '一\n二\n三'],
  [undefined, ''],
])('reads %j as %j', (stored, shown) => expect(readStoredText(stored)).toBe(shown))
