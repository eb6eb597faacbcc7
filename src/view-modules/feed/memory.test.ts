import { beforeEach, expect, test, vi } from 'vitest'
import { writingFrontHistory } from './seen-posts'
import { createRefreshHistory } from './refresh-history'
import {
  storeWritingSupplements,
  writingOcCursors,
  writingOcFeedParams,
  writingSupplementContext,
  writingSupplementStorageKey,
} from './supplements'

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})

test.each([
  [{ id: 12 }, '12'],
  [JSON.stringify({ id: 0, user_id: '7' }), '7'],
  [{ id: 0 }, 'guest'],
  ['{broken', 'guest'],
  [undefined, 'guest'],
])('if the stored user is %j, the history of the feed is stored for "%s"', (user, owner) => {
  if (user) localStorage.user = JSON.stringify(user)
  expect(writingSupplementStorageKey()).toBe(`writing-supplements:${owner}`)
})

test('the feed remembers which works and calls for submissions it has shown, and ignores a history that cannot be read', () => {
  localStorage['writing-supplements:guest'] = JSON.stringify({ seen: 'all', preferredPlatform: 3 })
  expect(writingSupplementContext('abc')).toMatchObject({ seed: 'abc', seen: [], preferredPlatform: '' })

  const shown = Array.from({ length: 70 }, (_, id) => ({ key: `world:${id}`, kind: 'world' }))
  storeWritingSupplements(shown, '渡口文学')
  storeWritingSupplements([
    { key: 'feature-1', feature_kind: 'call' },
    { key: 'feature-2', feature_kind: 'tip' },
    { key: 'article:3', kind: 'article' },
    { key: 'world:5', kind: 'world' },
  ])
  const { seen, preferredPlatform } = writingSupplementContext()
  expect(seen.slice(0, 4)).toEqual(['feature-1', 'world:5', 'world:0', 'world:1'])
  expect(seen).toHaveLength(64)
  expect(preferredPlatform).toBe('渡口文学')

  const cursors = writingOcCursors({
    world: { ready: true, next_cursor: null },
    character: { ready: true, next_cursor: 'c9' },
    story: { ready: false, next_cursor: 's1' },
    article: { ready: true, next_cursor: 'a1' },
  })
  expect(
    writingOcFeedParams({ ...writingSupplementContext('abc'), seen: seen.slice(0, 2) }, cursors),
  ).toEqual({
    oc_mix: '1',
    refresh_seed: 'abc',
    oc_seen: 'world:5',
    oc_character_before: 'c9',
    oc_world_before: 'end',
  })
})

test('the website remembers which posts each reader has seen in each list, the latest first', () => {
  expect(writingFrontHistory('topics', ['3', '2', '1'])).toBe('3,2,1')
  expect(writingFrontHistory('topics', ['4', '2'], 3)).toBe('4,2,3')
  expect(writingFrontHistory('topics')).toBe('4,2,3')
  expect(writingFrontHistory('circle')).toBe('')
  localStorage.user = JSON.stringify({ id: 7 })
  expect(writingFrontHistory('topics')).toBe('')
  sessionStorage['writing-feed-seen:7:topics'] = '{"4":'
  expect(writingFrontHistory('topics', ['5'])).toBe('5')
})

const idOf = (id: string) => id

test('after a refresh, the feed begins with another entry than the last times, and new entries come before those already seen', () => {
  const history = createRefreshHistory()
  const order = (ids: string[], previousLead?: string, state = {}) =>
    history.sortRefreshed(ids, idOf, { hasMore: true, ...state }, previousLead)
  history.rememberSeen(['a', 'b', 'c'])
  history.rememberLead('a')
  expect(order(['a', 'b', 'x', 'c', 'y'], 'x')).toEqual(['y', 'x', 'a', 'b', 'c'])
  expect(order(['a', 'b', 'c'], 'b')).toEqual(['c', 'a', 'b'])
  expect(order(['a', 'b', 'c'], 'b', { refresh_applied: true })).toEqual(['a', 'b', 'c'])
  expect(order(['a', 'b', 'c'], 'b', { refresh_applied: true, hasMore: false })).toEqual(['c', 'a', 'b'])
  for (const id of ['b', 'c']) history.rememberLead(id)
  expect(order(['c', 'b', 'a'])).toEqual(['a', 'c', 'b'])
  expect(history.refreshParams('s', ['c', 'd'])).toEqual({
    refresh_seed: 's',
    refresh_seen: 'c,d,a,b',
    refresh_leads: 'c,b,a',
  })
})

test('if the service ignores the request for new entries, each refresh shows the next page of the feed', async () => {
  const history = createRefreshHistory<number>()
  const pages = [['a', 'b'], ['c'], ['d'], []]
  const page = (at: number, values = {}) => ({
    code: 200,
    ids: pages[at],
    nextCursor: at < 3 ? at + 1 : undefined,
    ...values,
  })
  const fetchPage = vi.fn(async (at: number) => page(at))
  const isCurrent = vi.fn(() => true)
  const refresh = async (first: object = {}) =>
    (
      await history.pageOnIfIgnored(Promise.resolve(page(0, first)), {
        inspect: (reply) => reply,
        fetchPage,
        isCurrent,
      })
    ).reply.ids

  expect(await refresh()).toEqual(['a', 'b'])
  history.rememberSeen(['a', 'b'])
  expect(await refresh({ hasSkippedSeen: true })).toEqual(['a', 'b'])
  expect(await refresh({ nextCursor: undefined })).toEqual(['a', 'b'])
  expect(fetchPage).not.toHaveBeenCalled()

  expect(await refresh()).toEqual(['c'])
  fetchPage.mockRejectedValueOnce(new Error())
  expect(await refresh()).toEqual(['a', 'b'])
  expect(await refresh()).toEqual(['d'])
  expect(await refresh()).toEqual(['a', 'b'])
  expect(await refresh()).toEqual(['c'])

  isCurrent.mockReturnValue(false)
  fetchPage.mockClear()
  await refresh()
  expect(fetchPage).not.toHaveBeenCalled()
})
