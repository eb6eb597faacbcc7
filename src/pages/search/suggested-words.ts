import { publicName } from '@/shell/public-name'
import { shuffled } from './shuffled'
import type { SearchResultItem } from './sources/search-result-item'

const maxWords = 10
const maxWordLength = 12

/**
 * Returns words that the user can search for with one tap: the short titles of recommended results. Titles that may
 * contain a phone number, such as some user names, are left out. Words that are already on the screen stay in place
 * when more results arrive, because the user may be about to tap one.
 */
export function suggestedWords(items: SearchResultItem[], shownWords: string[] = []) {
  const titles = items
    .map(({ _title }) => _title)
    .filter((title) => title && [...title].length <= maxWordLength && publicName(title) === title.trim())
  const remainingWords = shownWords.filter((word) => titles.includes(word))
  return [...new Set([...remainingWords, ...shuffled(titles)])].slice(0, maxWords)
}
