import { expect, test } from 'vitest'
import { insertWithSpacing, compareTexts, normalised, replaceSelection } from './edit-text'

/** Reads a position from a text in which `[]` encloses the selection, or `|` stands for the caret. */
function at(marked: string) {
  const start = marked.search(/[|[]/)
  const end = marked.includes(']') ? marked.indexOf(']') - 1 : start
  return { start, end, snapshot: marked.replace(/[|[\]]/g, '') }
}

test.each([
  ['at the end of the chapter, it becomes a new paragraph', '他走了。|', '他走了。\n\n雨停了。'],
  [
    'after a sentence that ends with a quotation mark and a space, it becomes a new paragraph',
    '“他走了。” |',
    '“他走了。” \n\n雨停了。',
  ],
  ['inside a sentence, no line break is added', '他走|了。', '他走雨停了。了。'],
  ['after an unfinished sentence, no line break is added', '他走|', '他走雨停了。'],
  [
    'between two lines, it becomes a paragraph with an empty line above and below',
    '他走了。\n|门开了。',
    '他走了。\n\n雨停了。\n\n门开了。',
  ],
  [
    'on an empty line, it becomes a paragraph with an empty line above and below',
    '他走了。\n|\n门开了。',
    '他走了。\n\n雨停了。\n\n门开了。',
  ],
  [
    'on an empty line of a text with Windows line breaks, it also gets an empty line above and below',
    '他走了。\r\n|\r\n门开了。',
    '他走了。\r\n\n雨停了。\n\r\n门开了。',
  ],
  [
    'below two empty lines, both of them stay',
    '他走了。\n\n\n|门开了。',
    '他走了。\n\n\n雨停了。\n\n门开了。',
  ],
  ['into an empty chapter, no line break is added', '|', '雨停了。'],
  [
    'on an empty first line, one empty line separates it from the next paragraph',
    '|\n他走了。',
    '雨停了。\n\n他走了。',
  ],
])('when a text written by AI is inserted %s', (_, text, expected) => {
  expect(insertWithSpacing(at(text), '雨停了。')).toBe(expected)
})

test.each([
  [
    'the spaces at both ends of the passage stay, and white space around the new text is removed',
    '前[  错字 ]后',
    '\r\n正字\u0085\n',
    '前  正字 后',
  ],
  [
    'Windows and old Mac line breaks in the new text become ordinary ones',
    '前[错字]后',
    '一\r\n二\r三',
    '前一\n二\n三后',
  ],
  [
    'a passage that consists of white space stays, and the new text is added behind it',
    '前[ \n ]后',
    '正',
    '前 \n 正后',
  ],
])('when the user replaces a selected passage by a text written by AI, %s', (_, text, result, expected) => {
  expect(replaceSelection(at(text), result)).toBe(expected)
})

test.each([
  [
    'only the Chinese character that has changed is marked',
    '今天天气很好',
    '今天天气真好',
    '今天天气<很>好',
    '今天天气<真>好',
  ],
  ['only the Chinese character that was added is marked', '哈哈', '哈哈哈', '哈哈', '哈哈<哈>'],
  ['a changed emoji is not cut in half', '🌧️停了', '🌦️停了', '<🌧>️停了', '<🌦>️停了'],
  ['all of the new version is marked if the old one is empty', '', '新句', '', '<新句>'],
  ['nothing is marked if both are the same', '同', '同', '同', '同'],
])('when the old and the new version of a text are compared, %s', (_, old, next, oldParts, nextParts) => {
  const shown = (parts: { text: string; changed: boolean }[]) =>
    parts.map(({ text, changed }) => (changed ? `<${text}>` : text)).join('')
  const marked = compareTexts(old, next)
  expect([shown(marked.old), shown(marked.revised)]).toEqual([oldParts, nextParts])
})

test('a text from the writing assistant counts as unchanged if only its line breaks, or white space at its start and end, are different', () => {
  expect(normalised(' 一\r\n二\u0085')).toBe(normalised('一\n二'))
})
