import type { Article } from '@/api/records/article'
import type { Id } from '@/api/records/reply'

export const isPinned = ({ is_top, _is_top }: Article) =>
  [is_top, _is_top].some((mark) => mark === 1 || mark === true)

const minCardDistance = 3
const cardProbability = 0.14

/**
 * Returns a function that picks some articles at random, to be shown as large cards between the usual rows. An
 * article keeps its layout when more articles are loaded.
 */
export function createCardPicker(random = Math.random) {
  const isCardById = new Map<Id, boolean>()
  return function pickCards(articles: Article[]): Set<Id> {
    let lastCardIndex = -minCardDistance
    articles.forEach((article, index) => {
      if (!isCardById.has(article.id))
        isCardById.set(
          article.id,
          !isPinned(article) && index - lastCardIndex >= minCardDistance && random() < cardProbability,
        )
      if (isCardById.get(article.id)) lastCardIndex = index
    })
    return new Set(articles.map(({ id }) => id).filter((id) => isCardById.get(id)))
  }
}
