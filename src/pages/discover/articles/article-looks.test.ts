import { expect, test } from 'vitest'
import { createLooks } from './article-looks'

const articles = (count: number, pinned = -1) =>
  Array.from({ length: count }, (_, id) => ({ id, title: '', is_top: id === pinned ? 1 : 0 }))

test('cards are never pinned, stand three places apart, and stay what they are as the list grows', () => {
  const cardsAmong = createLooks(() => 0.1)
  expect([...cardsAmong(articles(8, 0))]).toEqual([1, 4, 7])
  expect([...cardsAmong(articles(12, 0))]).toEqual([1, 4, 7, 10])
  expect(createLooks(() => 0.14)(articles(40)).size).toBe(0)
})
