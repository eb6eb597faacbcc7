import { expect, it, vi } from 'vitest'
import { createSearchResults } from './search-results'
import type { SourcePage, SourceRequest } from './sources'
import type { SourceKind } from './search-result-item'

const loadPage = vi.hoisted(() => vi.fn<(kind: SourceKind, request: SourceRequest) => Promise<SourcePage>>())
vi.mock('./sources', () => ({ loadSourcePage: loadPage }))

it('the next page of search results loads by itself if the user reached the end while slower results were still loading', async () => {
  vi.useFakeTimers()
  loadPage.mockImplementation(async (kind, { page }) => {
    if (kind === 'article') await new Promise((resolve) => setTimeout(resolve, 5000))
    const items = kind === 'world' ? [{ _id: `world_${page}`, _type: kind } as never] : []
    return { items, hasMore: kind === 'world' && page < 3, cursor: '', error: '' }
  })
  const found = createSearchResults(['world', 'article'], '龙', { size: 4 })
  void found.loadMore()
  await vi.advanceTimersByTimeAsync(2000)
  expect(found).toMatchObject({ items: [{ _id: 'world_1' }], loading: true })

  void found.loadMore()
  await vi.advanceTimersByTimeAsync(4000)
  expect(found.items.map(({ _id }) => _id)).toEqual(['world_1', 'world_2'])
  expect(found).toMatchObject({ loading: false, hasMore: true })
})

it.each([
  'while nothing is loading',
  'while the next page is loading',
  'after the next page has failed to load',
])('no search result is skipped if the user deletes a world of the first page %s', async (situation) => {
  const worlds = Array.from(
    { length: 10 },
    (_, index) => ({ _id: `world_${index}`, _type: 'world' }) as never,
  )
  const reply = ({ page, size }: SourceRequest) => ({
    items: worlds.slice((page - 1) * size, page * size),
    hasMore: page * size < worlds.length,
    cursor: '',
    error: '',
  })
  loadPage.mockImplementation(async (_, request) => reply(request))
  const found = createSearchResults(['world'], '龙', { size: 4 })
  await found.loadMore()
  if (situation.includes('failed')) {
    loadPage.mockResolvedValueOnce({ items: [], hasMore: false, cursor: '', error: '加载失败' })
    await found.loadMore()
  }
  if (situation.includes('page is loading')) void found.loadMore()
  worlds.splice(1, 1)
  found.removeItem('world', '1')
  if (situation.includes('failed')) await found.retry()
  await vi.waitFor(() => expect(found).toMatchObject({ items: worlds.slice(0, 4), loading: false }))
  await found.loadMore()
  await found.loadMore()
  expect(found.items).toEqual(worlds)
})
