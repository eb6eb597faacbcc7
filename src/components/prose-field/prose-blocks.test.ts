import { expect, it } from 'vitest'
import { createBlocks, changeBlocks, textOffset, textIn } from './prose-blocks'

function rootWith(...children: (Node | string)[]) {
  const root = document.createElement('div')
  root.append(...children)
  return root
}

const page = '渡口的灯。\n\n'.repeat(400)

it.each([
  ['an empty text', ''],
  ['a single line', '一行'],
  ['a text with empty lines at its beginning', '\n\n两行空白在前'],
  ['a text with empty lines at its end', '空行在后\n\n'],
  ['a long text with empty lines at its end', page],
  ['a long text without empty lines at its end', `${page}尾声`],
  ['a text that consists of 5000 empty lines', '\n'.repeat(5000)],
])('%s is read back from the editor exactly as it was put in', (_, text) =>
  expect(textIn(rootWith(...createBlocks(text)))).toBe(text),
)

it('a long text is divided into several blocks', () => expect(createBlocks(page).length).toBeGreaterThan(1))

it.each([
  ['when the user deletes everything in a text field, the text is empty', '<br>', ''],
  [
    'when the user deletes everything in a text field and types a new text, its line breaks are kept',
    '新文\n二',
    '新文\n二',
  ],
  [
    'when the user pastes a text over everything in a text field, it gets no extra line at the end',
    '一\n二<br>',
    '一\n二',
  ],
  [
    'when the user deletes the words of the last line in a text field, an empty line remains',
    '<div>一\n<br></div>',
    '一\n',
  ],
  [
    'when the browser puts text outside of the <div> elements of a text field, it is read as a line of its own',
    '一<div>二</div>',
    '一\n二',
  ],
])('%s', (_when, html, text) => {
  const root = document.createElement('div')
  root.innerHTML = html
  expect(textIn(root)).toBe(text)
})

it.each([
  '<div>一\n二</div><div>🌧️三</div>',
  '<div>一\n<br></div><div><br></div><div>二</div>',
  '一\n二<br>三',
  '一<div>二<span>三</span>四</div>五',
])('every cursor position in the HTML %j is converted to its position in the plain text', (html) => {
  const root = document.createElement('div')
  root.innerHTML = html
  const nodes = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  const places: [Text, number][] = []
  while (nodes.nextNode()) {
    const node = nodes.currentNode as Text
    for (let offset = 0; offset <= node.length; offset++) places.push([node, offset])
  }
  for (const [node, offset] of places) {
    const found = textOffset(root, node, offset)
    node.insertData(offset, '|')
    expect(found).toBe(textIn(root).indexOf('|'))
    node.deleteData(offset, 1)
  }
  expect(textOffset(root, root, 0)).toBe(0)
  expect(textOffset(root, root, root.childNodes.length)).toBe(textIn(root).length)
})

const paragraph = (_: unknown, number: number) => String.fromCodePoint(0x4e00 + number).repeat(500)
const chapter = Array.from({ length: 40 }, paragraph).join('\n')
it.each([
  [
    'a changed word redraws only the part of the text that contains it',
    `${chapter.slice(0, 9000)}灯${chapter.slice(9001)}`,
    9,
    9001,
  ],
  ['a new first line does not redraw the old text', `序\n${chapter}`, 10, 1],
  ['new text at the end redraws only the end of the old text', `${chapter}灯`, 9, chapter.length + 1],
  [
    'deleting a passage redraws only the text around the gap',
    chapter.slice(0, 3000) + chapter.slice(9000),
    6,
    3000,
  ],
  ['deleting the beginning does not redraw the later text', chapter.slice(2004), 8, 0],
  ['deleting everything leaves the field empty', '', 0, 0],
])('when a long text in a text field is changed, %s', (_what, text, kept, end) => {
  const root = rootWith(...createBlocks(chapter))
  const blocks = [...root.children]
  expect(blocks).toHaveLength(10)
  const changed = changeBlocks(root, text)
  expect(textIn(root)).toBe(text)
  expect(blocks.filter((block) => root.contains(block))).toHaveLength(kept)
  expect(textOffset(root, changed.endContainer, changed.endOffset)).toBe(end)
})

it('the app can replace the text in a text field even if the browser has rearranged the HTML of the field', () => {
  const root = rootWith('一\n二', document.createElement('br'), ...createBlocks('三'))
  changeBlocks(root, '一\n二\n\n三，四')
  expect(textIn(root)).toBe('一\n二\n\n三，四')
})
