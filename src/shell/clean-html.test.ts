import { expect, it, vi } from 'vitest'
import { cleanHtml } from './clean-html'

vi.mock('@/api/origin', () => ({
  LIVE_SERVICE_ORIGIN: 'https://ink.example',
  SERVICE_ORIGIN: 'http://10.0.0.1:9000',
}))

function cleaned(html: unknown, options?: { keepsPictures: boolean }) {
  const box = document.createElement('div')
  box.append(cleanHtml(html, options))
  return box.innerHTML
}

const source = (address: string) => `<img src="${address}" loading="lazy">`

it.each([
  [
    'the address of a picture is completed with that of the website',
    '<img src="uploads/a.png">',
    source('https://ink.example/uploads/a.png'),
  ],
  [
    'a script that is hidden in a picture is removed',
    "<img src='/uploads/a.png' onerror='alert(1)'>",
    source('https://ink.example/uploads/a.png'),
  ],
  ['a picture on another server is kept', '<img src="//cdn.example/a.png">', source('//cdn.example/a.png')],
  [
    'a picture that is part of the HTML itself is kept',
    '<img src="data:image/gif;base64,R0lGOD==">',
    source('data:image/gif;base64,R0lGOD=='),
  ],
  [
    'a link that would run a script leads nowhere',
    '<a href="javascript:alert(1)" target="_top">去</a>',
    '<a>去</a>',
  ],
  ['a link to a novel is kept', '<a href="/novel/3">去</a>', '<a href="/novel/3">去</a>'],
  [
    'a link to another website gets the missing "https:"',
    '<a href=" //other.example/a">去</a>',
    '<a href="https://other.example/a">去</a>',
  ],
  [
    'scripts are removed, and a heading loses its id and class',
    '<h1 id="comment-section" class="app">题</h1><script>alert(1)</script>',
    '<h1>题</h1>',
  ],
  [
    'only the text of a form is kept, and an embedded page is removed',
    '<form action="/x"><input name="a">字</form><iframe src="/"></iframe>',
    '字',
  ],
  [
    'the colour of a text is kept, but not a style that would move it across the screen',
    '<p style="color: red; position: fixed">字</p>',
    '<p style="color: red">字</p>',
  ],
  [
    'the colour of a text is kept, but not its background picture',
    '<p style="color: red; background-image: url(//x.example/a)">字</p>',
    '<p style="color: red">字</p>',
  ],
  [
    'a table is kept',
    '<table><thead><tr><td colspan="2">字</td></tr></thead></table>',
    '<table><thead><tr><td colspan="2">字</td></tr></thead></table>',
  ],
  ['a missing text becomes an empty one', null, ''],
])('when an article is cleaned of dangerous HTML, %s', (_, html, clean) =>
  expect(cleaned(html, { keepsPictures: true })).toBe(clean),
)

it('pictures and styles are removed from a text that may not contain illustrations', () =>
  expect(cleaned('<p style="color: red">字<img src="/a.png"><b>重</b></p>')).toBe('<p>字<b>重</b></p>'))
