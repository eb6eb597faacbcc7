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
