import { expect, it } from 'vitest'
import { hubItemKey, pageOf, type HubItem } from './hub-lists'

it.each<[string, HubItem, HubItem, boolean]>([
  [
    'two visits to the same page are one entry',
    { id: 1, target_type: 'world', target_id: 7 },
    { id: 2, target_type: 'world', target_id: '7' },
    true,
  ],
  [
    'a world and a story with the same id are two entries',
    { target_type: 'world', target_id: 7 },
    { target_type: 'story', target_id: 7 },
    false,
  ],
  [
    'two visits that do not say which page was visited are two entries',
    { id: 1, target_type: 'world' },
    { id: 2, target_type: 'world' },
    false,
  ],
  [
    'two chats with the same character are two entries',
    { session_id: 1, target_id: 7 },
    { session_id: 2, target_id: 7 },
    false,
  ],
  ['an id that is sent as a number and as text belongs to one entry', { id: 7 }, { id: '7' }, true],
])('in the lists of visits and chats, %s', (_, one, other, isSame) => {
  expect(hubItemKey(one) === hubItemKey(other)).toBe(isSame)
})

it('an item without an id never counts as a duplicate', () => {
  expect(hubItemKey({ title: '无题' })).toBe('')
})

it.each<[string, HubItem, string | undefined]>([
  [
    'opens the story that was visited',
    { target_type: 'story', target_id: 7, id: 1 },
    '/pages/story-detail/story-detail 7',
  ],
  [
    'opens the world that was visited, even if the service sends its id only in the field `id`',
    { target_type: 'world', id: 3 },
    '/pages/world-detail/world-detail 3',
  ],
  [
    'does nothing if the app has no page for what was visited',
    { target_type: 'comic', target_id: 7 },
    undefined,
  ],
])('tapping a visit in the history %s', (_, visit, expected) => {
  const page = pageOf('history', visit)
  expect(page && `${page.path} ${page.id}`).toBe(expected)
})
