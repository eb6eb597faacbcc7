import { expect, test } from 'vitest'
import { citationsOf, linkCitations, sourceRows } from './sources'

test.each([
  ['listed if its address begins with HTTPS in capital letters', 'HTTPS://a.example/驿站?x=1#y', true],
  ['listed if its address has an @ in the path', 'https://a.example/@name', true],
  ['listed if its address has an @ behind the question mark', 'https://a.example?to=b@c', true],
  ['hidden if its address begins with http instead of https', 'http://a.example', false],
  [
    'hidden if its address contains a login name in front of the website (user@…)',
    'https://user@evil.example',
    false,
  ],
  ['hidden if its address contains a backslash', 'https://a.example\\@evil.example', false],
  ['hidden if its address contains a space', 'https://a.example/ x', false],
  ['hidden if its address names no website', 'https:///x', false],
  ['hidden if its address would run a script', 'javascript:alert(1)', false],
  ['hidden if it has no address', undefined, false],
])('a web page that the writing assistant names as a source is %s', (_, url, opens) => {
  expect(sourceRows([{ url }])).toHaveLength(opens ? 1 : 0)
})

test('a citation such as [7] links to the source with this id or position, and a source that appears twice is listed once', () => {
  const [a, b] = ['https://a.example/', 'https://b.example/']
  const sources = [
    { url: a, title: '驿站' },
    { url: b, source: '某报' },
    { url: a, id: '[7]', title: '又是驿站' },
    { url: 'http://c.example/', id: 9 },
  ]
  const citations = citationsOf(sources)
  expect(linkCitations('马递[1]，急脚递[7][9]', citations)).toEqual([
    { text: '马递', url: undefined },
    { text: '[1]', url: a },
    { text: '，急脚递', url: undefined },
    { text: '[7]', url: a },
    { text: '[9]', url: undefined },
  ])
  expect(citations.get('[2]')).toBe(b)
  expect(sourceRows(sources)).toEqual([
    { url: a, title: '驿站', publisher: '' },
    { url: b, title: '来源 2', publisher: '某报' },
  ])
})
