import { expect, it, vi } from 'vitest'
import { cleanHtml } from './clean-html'

vi.mock('@/api/origin', () => ({
  BUILT_IN_ORIGIN: 'https://ink.example',
  SERVICE_ORIGIN: 'http://10.0.0.1:9000',
}))

function cleaned(html: unknown, options?: { illustrated: boolean }) {
  const box = document.createElement('div')
  box.append(cleanHtml(html, options))
  return box.innerHTML
}

const source = (address: string) => `<img src="${address}" loading="lazy">`

it.each([
  ['<img src="uploads/a.png">', source('https://ink.example/uploads/a.png')],
  ["<img src='/uploads/a.png' onerror='alert(1)'>", source('https://ink.example/uploads/a.png')],
  ['<img src="//cdn.example/a.png">', source('//cdn.example/a.png')],
  ['<img src="data:image/gif;base64,R0lGOD==">', source('data:image/gif;base64,R0lGOD==')],
  ['<a href="javascript:alert(1)" target="_top">去</a>', '<a>去</a>'],
  ['<a href="/novel/3">去</a>', '<a href="/novel/3">去</a>'],
  ['<a href=" //other.example/a">去</a>', '<a href="https://other.example/a">去</a>'],
  ['<h1 id="comment-section" class="app">题</h1><script>alert(1)</script>', '<h1>题</h1>'],
  ['<form action="/x"><input name="a">字</form><iframe src="/"></iframe>', '字'],
  ['<p style="color: red; position: fixed">字</p>', '<p style="color: red">字</p>'],
  ['<p style="color: red; background-image: url(//x.example/a)">字</p>', '<p style="color: red">字</p>'],
  [
    '<table><thead><tr><td colspan="2">字</td></tr></thead></table>',
    '<table><thead><tr><td colspan="2">字</td></tr></thead></table>',
  ],
  [null, ''],
])('an article keeps only the harmless parts of its HTML: %s becomes %s', (html, clean) =>
  expect(cleaned(html, { illustrated: true })).toBe(clean),
)

it('pictures and styles are removed from a text that may not contain illustrations', () =>
  expect(cleaned('<p style="color: red">字<img src="/a.png"><b>重</b></p>')).toBe('<p>字<b>重</b></p>'))
