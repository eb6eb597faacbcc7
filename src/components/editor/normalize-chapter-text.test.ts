import { expect, it } from 'vitest'
import { normalizeChapterText } from './normalize-chapter-text'

it.each([
  ['asterisks become spaces, and several empty lines become one', '甲*乙\n\n\n\n\n丙', '甲 乙\n\n丙'],
  ['a line of asterisks between two scenes stays', '甲\n\n***\n\n乙', '甲\n\n***\n\n乙'],
  ['Windows and old Mac line breaks become ordinary ones', '一\r\n二\r三', '一\n二\n三'],
  ['a missing text becomes an empty one', undefined, ''],
])('when a stored text is opened in the editor, %s', (_, stored, shown) =>
  expect(normalizeChapterText(stored)).toBe(shown),
)
