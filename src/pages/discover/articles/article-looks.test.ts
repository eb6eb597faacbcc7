import { expect, test } from 'vitest'
import { createCardPicker } from './article-looks'

const articles = (count: number, pinned = -1) =>
  Array.from({ length: count }, (_, id) => ({ id, title: '', is_top: id === pinned ? 1 : 0 }))

test('pinned articles are never shown as cards, and cards are at least three rows apart and stay cards when the list grows', () => {
  const pickCards = createCardPicker(() => 0.1)
  expect([...pickCards(articles(8, 0))]).toEqual([1, 4, 7])
  expect([...pickCards(articles(12, 0))]).toEqual([1, 4, 7, 10])
  expect(createCardPicker(() => 0.14)(articles(40)).size).toBe(0)
})
