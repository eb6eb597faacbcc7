import { expect, test } from 'vitest'
import { insertWithSpacing, compareTexts, normalised, replaceSelection } from './edit-text'

/** Reads a position from a text in which `[]` encloses the selection, or `|` stands for the caret. */
function at(marked: string) {
  const start = marked.search(/[|[]/)
  const end = marked.includes(']') ? marked.indexOf(']') - 1 : start
  return { start, end, snapshot: marked.replace(/[|[\]]/g, '') }
}

test.each([
  ['他走了。|', '他走了。\n\n雨停了。'],
  ['“他走了。” |', '“他走了。” \n\n雨停了。'],
  ['他走|了。', '他走雨停了。了。'],
  ['他走|', '他走雨停了。'],
  ['他走了。\n|门开了。', '他走了。\n\n雨停了。\n\n门开了。'],
  ['他走了。\n|\n门开了。', '他走了。\n\n雨停了。\n\n门开了。'],
  ['他走了。\r\n|\r\n门开了。', '他走了。\r\n\n雨停了。\n\r\n门开了。'],
  ['他走了。\n\n\n|门开了。', '他走了。\n\n\n雨停了。\n\n门开了。'],
  ['|', '雨停了。'],
  ['|\n他走了。', '雨停了。\n\n他走了。'],
])(
  'inserting the AI text 雨停了。 at the caret in %j adds line breaks only between paragraphs: the text becomes %j',
  (text, expected) => {
    expect(insertWithSpacing(at(text), '雨停了。')).toBe(expected)
  },
)

test.each([
  ['前[  错字 ]后', '\r\n正字\u0085\n', '前  正字 后'],
  ['前[错字]后', '一\r\n二\r三', '前一\n二\n三后'],
  ['前[ \n ]后', '正', '前 \n 正后'],
])(
  'if the selection in %j is replaced by %j, the white space at its edges stays, and the text becomes %j',
  (text, result, expected) => {
    expect(replaceSelection(at(text), result)).toBe(expected)
  },
)

test.each([
  ['今天天气很好', '今天天气真好', '今天天气<很>好', '今天天气<真>好'],
  ['哈哈', '哈哈哈', '哈哈', '哈哈<哈>'],
  ['🌧️停了', '🌦️停了', '<🌧>️停了', '<🌦>️停了'],
  ['', '新句', '', '<新句>'],
  ['同', '同', '同', '同'],
])('if "%s" becomes "%s", only the difference is marked: "%s" and "%s"', (old, next, oldParts, nextParts) => {
  const shown = (parts: { text: string; changed: boolean }[]) =>
    parts.map(({ text, changed }) => (changed ? `<${text}>` : text)).join('')
  const marked = compareTexts(old, next)
  expect([shown(marked.old), shown(marked.revised)]).toEqual([oldParts, nextParts])
})

test('other line endings, and white space around a text, do not count as a change', () => {
  expect(normalised(' 一\r\n二\u0085')).toBe(normalised('一\n二'))
})
