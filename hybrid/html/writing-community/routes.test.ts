import { expect, it } from 'vitest'
import { resolveRoute, sectionLink } from './routes'

it.each([
  [
    'a link to the community that names no section opens the manuscripts',
    '/writing',
    'manuscripts/manuscripts',
  ],
  [
    'a link to an unknown section of the community opens the manuscripts',
    '/writing?kind=novel',
    'manuscripts/manuscripts',
  ],
  [
    'a link to a single manuscript opens the manuscripts',
    '/writing/manuscripts?post=5',
    'manuscripts/manuscripts',
  ],
  [
    'a link for writing a manuscript opens the composer',
    '/writing/manuscripts?compose=1',
    'composer/composer',
  ],
  [
    'a link to the manuscripts that they voted for opens the list of their votes',
    '/writing?kind=manuscript&mine=vote',
    'records/records',
  ],
  [
    'a link to a single manuscript that they voted for opens the manuscripts, not the list of their votes',
    '/writing?kind=manuscript&mine=vote&post=5',
    'manuscripts/manuscripts',
  ],
  [
    'a link to the help requests opens them, even if another section is named at the end of the link',
    '/writing/help?kind=calls',
    'help/help-square',
  ],
  ['a link to a single help request opens this request', '/writing/help?post=5', 'help/help-detail'],
  [
    'a link for writing a help request opens the composer',
    '/writing?kind=help&compose=1',
    'composer/composer',
  ],
  [
    'a link to a call for submissions opens the calls for submissions',
    '/writing/calls?call=7',
    'calls/calls',
  ],
  [
    'a link to a topic of the writing guide opens the guide',
    '/writing?kind=guide&topic=world',
    'guide/guide',
  ],
  [
    'a link to their own questions and answers opens the list of these',
    '/writing?kind=discussion&mine=qa&scope=help',
    'records/records',
  ],
  [
    'a link to a single discussion opens this discussion',
    '/writing?kind=discussion&post=5&record=like',
    'discussion/discussion',
  ],
  [
    'a link for starting a discussion opens the composer',
    '/writing?kind=discussion&compose=1',
    'composer/composer',
  ],
  [
    'a link for answering a discussion opens the composer',
    '/writing?kind=discussion&compose=answer&post=5',
    'composer/composer',
  ],
  [
    'if a link for writing an answer does not say which discussion to answer, it leads back from the community to the app',
    '/writing?kind=discussion&compose=answer',
    { target: 'close' },
  ],
  [
    'a link to the list of discussions leads back from the community to the app, which shows this list itself',
    '/writing?kind=discussion',
    { target: 'close' },
  ],
  ['a link to the home page of the app leads back from the community to the app', '/', { target: 'close' }],
  [
    'a link to a page outside the community, such as the list of likes, leads back to the app without opening that page',
    '/my-likes',
    { target: 'close' },
  ],
  ['a link to the login page opens the login page of the app', '/login', { target: 'login' }],
  [
    'a link to the search for calls for submissions opens this search in the app',
    '/search?type=calls',
    { target: 'calls-search' },
  ],
  [
    'a link to a user opens the profile of this user in the app',
    '/user/12?tab=community',
    { target: 'profile', userId: '12' },
  ],
])('for signed-in users, %s', (_, route, place) =>
  expect(resolveRoute(route, true)).toMatchObject(typeof place === 'string' ? { view: place } : place),
)

it.each([
  [
    'a link for writing a manuscript opens the manuscripts instead of the composer',
    '/writing/manuscripts?compose=1',
    'manuscripts/manuscripts',
  ],
  [
    'a link for writing a help request opens the help requests instead of the composer',
    '/writing/help?compose=1',
    'help/help-square',
  ],
  [
    'a link for starting a discussion opens the composer',
    '/writing?kind=discussion&compose=1',
    'composer/composer',
  ],
])('for guests, %s', (_, route, view) => expect(resolveRoute(route, false)).toMatchObject({ view }))

it('a link to a help request begins with /writing/help, and a link to a discussion with /writing?kind=discussion', () => {
  expect(resolveRoute('/writing/help?post=5', true)).toMatchObject({ query: { kind: 'help', post: '5' } })
  expect(sectionLink('discussion', { post: 5, answer: '' })).toBe('/writing?kind=discussion&post=5')
  expect(sectionLink('help', { post: 5 })).toBe('/writing/help?post=5')
})
