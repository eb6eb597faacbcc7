import { publicName } from '@/shell/public-name'
import { shuffled } from './shuffled'
import type { SearchResultItem } from './sources/search-result-item'

const mostWords = 10
const longestWord = 12

/** Titles that are short enough to search for; a user's may be a phone number. */
export function suggestedWords(items: SearchResultItem[]) {
  const titles = items
    .map(({ _title }) => _title)
    .filter((title) => title && [...title].length <= longestWord && publicName(title) === title.trim())
  return shuffled([...new Set(titles)]).slice(0, mostWords)
}
