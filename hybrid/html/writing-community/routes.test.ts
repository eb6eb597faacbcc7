import { expect, it } from 'vitest'
import { resolveRoute, sectionLink } from './routes'

it.each([
  ['/writing', 'manuscripts/manuscripts'],
  ['/writing?kind=novel', 'manuscripts/manuscripts'],
  ['/writing/manuscripts?post=5', 'manuscripts/manuscripts'],
  ['/writing/manuscripts?compose=1', 'composer/composer'],
  ['/writing?kind=manuscript&mine=vote', 'records/records'],
  ['/writing?kind=manuscript&mine=vote&post=5', 'manuscripts/manuscripts'],
  ['/writing/help?kind=calls', 'help/help-square'],
  ['/writing/help?post=5', 'help/help-detail'],
  ['/writing?kind=help&compose=1', 'composer/composer'],
  ['/writing/calls?call=7', 'calls/calls'],
  ['/writing?kind=guide&topic=world', 'guide/guide'],
  ['/writing?kind=discussion&mine=qa&scope=help', 'records/records'],
  ['/writing?kind=discussion&post=5&record=like', 'discussion/discussion'],
  ['/writing?kind=discussion&compose=1', 'composer/composer'],
  ['/writing?kind=discussion&compose=answer&post=5', 'composer/composer'],
  ['/writing?kind=discussion&compose=answer', { target: 'close' }],
  ['/writing?kind=discussion', { target: 'close' }],
  ['/', { target: 'close' }],
  ['/my-likes', { target: 'close' }],
  ['/login', { target: 'login' }],
  ['/search?type=calls', { target: 'calls-search' }],
  ['/user/12?tab=community', { target: 'profile', userId: '12' }],
])('for signed-in users, `resolveRoute` resolves the link %s to %j', (route, place) =>
  expect(resolveRoute(route, true)).toMatchObject(typeof place === 'string' ? { view: place } : place),
)

it.each([
  ['/writing/manuscripts?compose=1', 'manuscripts/manuscripts'],
  ['/writing/help?compose=1', 'help/help-square'],
  ['/writing?kind=discussion&compose=1', 'composer/composer'],
])('for guests, the link %s leads to the view %s', (route, view) =>
  expect(resolveRoute(route, false)).toMatchObject({ view }),
)

it('the kind of a post is in the path of some links (/writing/help) and in the query of others (?kind=discussion)', () => {
  expect(resolveRoute('/writing/help?post=5', true)).toMatchObject({ query: { kind: 'help', post: '5' } })
  expect(sectionLink('discussion', { post: 5, answer: '' })).toBe('/writing?kind=discussion&post=5')
  expect(sectionLink('help', { post: 5 })).toBe('/writing/help?post=5')
})
