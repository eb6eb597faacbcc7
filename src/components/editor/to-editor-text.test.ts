import { expect, it } from 'vitest'
import { toEditorText } from './to-editor-text'

it.each([
  ['甲*乙\n\n\n\n\n丙', '甲 乙\n\n丙'],
  ['一\r\n二\r三', '一\n二\n三'],
  [undefined, ''],
])('the stored text %j appears in the editor as %j', (stored, shown) =>
  expect(toEditorText(stored)).toBe(shown),
)
