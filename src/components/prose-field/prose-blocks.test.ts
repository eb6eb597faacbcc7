import { expect, it } from 'vitest'
import { blocksOf, textIn } from './prose-blocks'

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
