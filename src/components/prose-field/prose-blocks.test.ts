import { expect, it } from 'vitest'
import { blocksOf, offsetIn, textIn } from './prose-blocks'

function shown(...children: (Node | string)[]) {
  const root = document.createElement('div')
  root.append(...children)
  return root
}

const page = '渡口的灯。\n\n'.repeat(400)

it.each(['', '一行', '\n\n两行空白在前', '空行在后\n\n', page, `${page}尾声`, '\n'.repeat(5000)])(
  'gives back the text it was given (%#)',
  (text) => expect(textIn(shown(...blocksOf(text)))).toBe(text),
)

it('draws a long text in several blocks', () => expect(blocksOf(page).length).toBeGreaterThan(1))

it.each([
  ['all deleted', '<br>', ''],
  ['typed after all was deleted', '新文\n二', '新文\n二'],
  ['pasted over all', '一\n二<br>', '一\n二'],
  ['an emptied line at the end', '<div>一\n<br></div>', '一\n'],
  ['loose text before a block', '一<div>二</div>', '一\n二'],
])('reads what a browser leaves: %s', (_when, html, text) => {
  const root = document.createElement('div')
  root.innerHTML = html
  expect(textIn(root)).toBe(text)
})

it.each([
  '<div>一\n二</div><div>🌧️三</div>',
  '<div>一\n<br></div><div><br></div><div>二</div>',
  '一\n二<br>三',
  '一<div>二<span>三</span>四</div>五',
])('finds every place of %j in the text', (html) => {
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
