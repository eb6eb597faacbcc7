/** Returns the list with the typed word at its end. Nothing is added if the word is empty or already in the list. */
export function addWord(words: string[], typed: string) {
  const word = typed.trim()
  return !word || words.includes(word) ? words : [...words, word]
}
