import type { Article } from '@/api/records/article'
import type { Id } from '@/api/records/reply'

export const isPinned = ({ is_top, _is_top }: Article) =>
  [is_top, _is_top].some((mark) => mark === 1 || mark === true)

const rowsBetween = 3
const share = 0.14

/** Now and then an article stands out as a card. Once drawn, a look stays while the list grows. */
export function createLooks(random = Math.random) {
  const isCard = new Map<Id, boolean>()
  return function cardsAmong(articles: Article[]): Set<Id> {
    let last = -rowsBetween
    articles.forEach((article, place) => {
      if (!isCard.has(article.id))
        isCard.set(article.id, !isPinned(article) && place - last >= rowsBetween && random() < share)
      if (isCard.get(article.id)) last = place
    })
    return new Set(articles.map(({ id }) => id).filter((id) => isCard.get(id)))
  }
}
