import { publicName } from '@/shell/public-name'
import { shuffled } from './shuffled'
import type { SearchResultItem } from './sources/search-result-item'

const mostWords = 10
const longestWord = 12

/**
 * Titles that are short enough to search for; a user's may be a phone number. Those that are shown stay where they are
 * while more arrive: a finger may be on its way to one.
 */
export function suggestedWords(items: SearchResultItem[], shown: string[] = []) {
  const titles = items
    .map(({ _title }) => _title)
    .filter((title) => title && [...title].length <= longestWord && publicName(title) === title.trim())
  const kept = shown.filter((word) => titles.includes(word))
  return [...new Set([...kept, ...shuffled(titles)])].slice(0, mostWords)
}
