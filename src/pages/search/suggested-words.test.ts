import { expect, it } from 'vitest'
import type { SearchResultItem } from './sources/search-result-item'
import { suggestedWords } from './suggested-words'

it('suggested search words keep their places when more search results arrive', () => {
  const items = Array.from({ length: 20 }, (_, index) => ({ _title: `灯${index}` }) as SearchResultItem)
  const shown = suggestedWords(items.slice(0, 6))
  const words = suggestedWords(items, shown)
  expect([words.slice(0, 6), words.length]).toEqual([shown, 10])
  expect(suggestedWords([], words)).toEqual([])
})
