import { beforeEach, expect, it } from 'vitest'
import type { HomeRow } from '@/view-modules/feed/rows'
import { session } from '../session'
import { websiteLinks } from './website-links'

beforeEach(() => localStorage.clear())

const author = { author_id: 12 }
it.each([
  [
    'an article links to its page, and its author to their creator profile',
    { kind: 'article', isLegacy: true, creator_profile_id: 3, ...author },
    '#/article/5',
    '#/creator/3',
  ],
  [
    'a character links to its page, and its author to their user profile',
    { kind: 'character', isLegacy: true, ...author },
    '#/character/5',
    '#/user/12',
  ],
  [
    'an answer to a discussion links to this answer, and its author to their posts in the community',
    { kind: 'discussion', answer_id: 8, ...author },
    '#/writing?kind=discussion&post=5&answer=8',
    '#/user/12?tab=community',
  ],
  [
    'a help request links to the whole request, even if it is shown with one of its answers',
    { kind: 'help', answer_id: 8 },
    '#/writing?kind=help&post=5',
  ],
  [
    'a character that is pinned at the top links to its page',
    { kind: 'character', layout: 'oc', isHomePin: true },
    '#/character/5',
  ],
  [
    'a call for submissions links to its page in the community, not to the website of the organizer',
    { feature_kind: 'call', target_url: 'https://example.com/' },
    '#/writing/calls?call=5',
  ],
  [
    'a writing tip links to the other website that it recommends',
    { feature_kind: 'tip', target_url: 'https://example.com/a' },
    'https://example.com/a',
  ],
  [
    'a writing tip links to the article that it recommends',
    { feature_kind: 'tip', target_url: '/article/7' },
    '/article/7',
  ],
  [
    'a writing tip has no link if its address is unsafe',
    { feature_kind: 'tip', target_url: 'javascript:alert(1)' },
    '',
  ],
  ['news of the app have no link if the service sends no address', { feature_kind: 'platform' }, ''],
] as [string, Partial<HomeRow>, string, string?][])(
  'in the feed on the website, %s',
  (_, record, way, authorWay = '') => {
    const row = { key: '', id: 5, ...record }
    expect([websiteLinks.row(row), websiteLinks.author(row)]).toEqual([way, authorWay])
  },
)

it('the link to the messages leads to the login page if the stored user cannot be read', () => {
  localStorage.user = '{"id": 1'
  session.token = 'a'
  expect(websiteLinks.messages).toBe('#/login')
  localStorage.user = '{"id": 1}'
  expect(websiteLinks.messages).toBe('#/message-center')
})
