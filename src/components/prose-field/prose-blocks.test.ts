import { expect, it } from 'vitest'
import { createBlocks, changeBlocks, offsetIn, textIn } from './prose-blocks'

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
  ['everything deleted', '<br>', ''],
  ['new text after everything was deleted', '新文\n二', '新文\n二'],
  ['a text pasted over everything', '一\n二<br>', '一\n二'],
  ['an emptied line at the end', '<div>一\n<br></div>', '一\n'],
  ['text outside of the blocks', '一<div>二</div>', '一\n二'],
])(
  'the text is read correctly from the HTML that a browser leaves after editing: %s',
  (_when, html, text) => {
    const root = document.createElement('div')
    root.innerHTML = html
    expect(textIn(root)).toBe(text)
  },
)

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
    const found = offsetIn(root, node, offset)
    node.insertData(offset, '|')
    expect(found).toBe(textIn(root).indexOf('|'))
    node.deleteData(offset, 1)
  }
  expect(offsetIn(root, root, 0)).toBe(0)
  expect(offsetIn(root, root, root.childNodes.length)).toBe(textIn(root).length)
})

const paragraph = (_: unknown, number: number) => String.fromCodePoint(0x4e00 + number).repeat(500)
const chapter = Array.from({ length: 40 }, paragraph).join('\n')
it.each([
  ['a changed word', `${chapter.slice(0, 9000)}灯${chapter.slice(9001)}`, 9, 9001],
  ['a new first line', `序\n${chapter}`, 10, 1],
  ['new text at the end', `${chapter}灯`, 9, chapter.length + 1],
  ['a deleted passage across several blocks', chapter.slice(0, 3000) + chapter.slice(9000), 6, 3000],
  ['a deleted first block', chapter.slice(2004), 8, 0],
  ['everything deleted', '', 0, 0],
])('a change in a long text replaces only the blocks that differ: %s', (_what, text, kept, end) => {
  const root = rootWith(...createBlocks(chapter))
  const blocks = [...root.children]
  expect(blocks).toHaveLength(10)
  const changed = changeBlocks(root, text)
  expect(textIn(root)).toBe(text)
  expect(blocks.filter((block) => root.contains(block))).toHaveLength(kept)
  expect(offsetIn(root, changed.endContainer, changed.endOffset)).toBe(end)
})

it('a text can be changed even if the browser has rearranged its blocks', () => {
  const root = rootWith('一\n二', document.createElement('br'), ...createBlocks('三'))
  changeBlocks(root, '一\n二\n\n三，四')
  expect(textIn(root)).toBe('一\n二\n\n三，四')
})
