import { expect, test } from 'vitest'
import { citationsOf, linkCitations, sourceRows } from './sources'

test.each([
  ['HTTPS://a.example/驿站?x=1#y', true],
  ['https://a.example/@name', true],
  ['https://a.example?to=b@c', true],
  ['http://a.example', false],
  ['https://user@evil.example', false],
  ['https://a.example\\@evil.example', false],
  ['https://a.example/ x', false],
  ['https:///x', false],
  ['javascript:alert(1)', false],
  [undefined, false],
])('only sources with a safe https address are listed: %s (listed: %s)', (url, opens) => {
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
