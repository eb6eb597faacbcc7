import { beforeEach, expect, it } from 'vitest'
import type { HomeRow } from '@/view-modules/feed/rows'
import { session } from '../session'
import { websiteLinks } from './website-links'

beforeEach(() => localStorage.clear())

const author = { author_id: 12 }
it.each([
  [{ kind: 'article', isLegacy: true, creator_profile_id: 3, ...author }, '#/article/5', '#/creator/3'],
  [{ kind: 'character', isLegacy: true, ...author }, '#/character/5', '#/user/12'],
  [
    { kind: 'discussion', answer_id: 8, ...author },
    '#/writing?kind=discussion&post=5&answer=8',
    '#/user/12?tab=community',
  ],
  [{ kind: 'help', answer_id: 8 }, '#/writing?kind=help&post=5'],
  [{ kind: 'character', layout: 'oc', isPinnedOnHome: true }, '#/character/5'],
  [{ feature_kind: 'call', target_url: 'https://example.com/' }, '#/writing/calls?call=5'],
  [{ feature_kind: 'tip', target_url: 'https://example.com/a' }, 'https://example.com/a'],
  [{ feature_kind: 'tip', target_url: '/article/7' }, '/article/7'],
  [{ feature_kind: 'tip', target_url: 'javascript:alert(1)' }, ''],
  [{ feature_kind: 'platform' }, ''],
] as [Partial<HomeRow>, string, string?][])(
  'the feed entry %j links to "%s", and its author (if it has one) to the author\'s page',
  (record, way, authorWay = '') => {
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
