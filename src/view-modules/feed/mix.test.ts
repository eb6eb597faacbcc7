import { expect, test } from 'vitest'
import {
  lanes,
  mixWritingRecommendation,
  rankWritingSupplements,
  writingMixRandom,
  type FeedRow,
} from './mix'
import type { SupplementContext } from './supplements'

const context = (values: Partial<SupplementContext> = {}): SupplementContext => ({
  seed: 'abc',
  seen: [],
  preferredPlatform: '',
  nowInDays: 20_000,
  ...values,
})
const works = (...keys: string[]): FeedRow[] =>
  keys.map((key) => ({ key, kind: key.split(':')[0], isLegacy: true }))
const others = (...keys: string[]): FeedRow[] => keys.map((key) => ({ key }))
const articles = (count: number) => works(...Array.from({ length: count }, (_, at) => `article:${at + 1}`))
const keysOf = (rows: FeedRow[]) => rows.map(({ key }) => key)

test.each([
  ['x', 0.7991320032],
  ['slot:0', 0.269776399],
  ['slot:2', 0.8126736064441502],
  ['0:1', 0.3764131059870124],
])('`writingMixRandom` always returns the same number for the seed "abc" and the key "%s"', (key, lot) => {
  expect(writingMixRandom('abc', key)).toBeCloseTo(lot, 10)
})

test('the feed shows characters, stories and worlds in turn, and those that were shown before come last', () => {
  const rows = works('character:1', 'character:2', 'world:1', 'story:1')
  expect(keysOf(rankWritingSupplements(rows, lanes.works, context()))).toEqual([
    'character:1',
    'story:1',
    'world:1',
    'character:2',
  ])
  const seen = ['story:1', 'character:1']
  expect(keysOf(rankWritingSupplements(rows, lanes.works, context({ seen })))).toEqual([
    'world:1',
    'character:2',
    'character:1',
    'story:1',
  ])
})

test('calls for submissions that close soon, or are from the platform the reader opened last, usually come first', () => {
  const inDays = (days: number) => (20_000 + days) * 86_400_000
  const calls: FeedRow[] = [
    { key: 'feature-1', callTimestamp: inDays(31) },
    { key: 'feature-2', callTimestamp: inDays(1) },
    { key: 'feature-3', callTimestamp: inDays(1), platform: '渡口文学' },
  ]
  const firstOf = (seed: string) =>
    rankWritingSupplements(calls, lanes.calls, context({ seed, preferredPlatform: '渡口文学' }))[0].key
  const firsts = Array.from({ length: 300 }, (_, seed) => firstOf(String(seed)))
  const count = (key: string) => firsts.filter((first) => first === key).length
  expect(count('feature-3')).toBeGreaterThan(count('feature-2') * 2)
  expect(count('feature-2')).toBeGreaterThan(count('feature-1') * 1.5)
})

test.each([
  [
    'a feed with six articles and three posts shows a character and a world between them',
    {
      posts: ['post-10', 'post-11', 'post-12'],
      own: ['character:5', 'world:6', 'character:8'],
      guide: 'feature-7',
      feed: 'article:1 article:2 article:3 character:5 article:4 article:5 article:6 post-10 world:6 post-11 post-12',
    },
  ],
  [
    'a feed with six articles and six posts shows two characters and a writing guide between them',
    {
      posts: [1, 2, 3, 4, 5, 6].map((id) => `discussion:${id}`),
      own: ['character:1', 'character:2'],
      guide: 'feature-9',
      feed:
        'article:1 article:2 article:3 character:1 article:4 article:5 article:6 discussion:1 character:2 ' +
        'discussion:2 discussion:3 feature-9 discussion:4 discussion:5 discussion:6',
    },
  ],
])('%s', (_, { posts, own, guide, feed }) => {
  const queues = [
    articles(6),
    others(...posts),
    rankWritingSupplements(works(...own), lanes.works, context()),
    [],
    others(guide),
  ]
  const shown = keysOf(mixWritingRecommendation([], queues, [], 2, context()))
  expect(shown).toEqual(feed.split(' '))
  expect(keysOf(mixWritingRecommendation([], queues, shown.slice(0, 5), 2, context()))).toEqual(shown)
})

test('when the feed loads more entries, those already shown stay in place, and characters, worlds and stories are still separated by articles or posts', () => {
  const own = works('character:1', 'world:2', 'story:3')
  const pins = others('post-99')
  expect(keysOf(mixWritingRecommendation(pins, [[], [], own, [], []], [], 2, context()))).toHaveLength(2)

  for (let seed = 0; seed < 50; seed++) {
    const now = context({ seed: String(seed) })
    const first = mixWritingRecommendation(pins, [articles(10), [], own, [], []], [], 2, now)
    const shown = keysOf(first).slice(1)
    const more = [articles(30), others('post-1', 'post-2'), works('world:9', ...keysOf(own)), [], []]
    const grown = mixWritingRecommendation(pins, more, ['post-99', ...shown], 2, now)
    expect(keysOf(grown).slice(0, first.length)).toEqual(keysOf(first))

    const isOwn = grown.slice(1).map(({ kind }) => kind !== 'article' && kind !== undefined)
    const gaps = isOwn.join().split('true').slice(0, -1)
    expect(gaps.every((gap) => gap.split('false').length > 2)).toBe(true)
    expect(gaps.length).toBeLessThanOrEqual(32 / 3)
  }
})
