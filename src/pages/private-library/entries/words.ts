export function addWord(words: string[], typed: string) {
  const word = typed.trim()
  return !word || words.includes(word) ? words : [...words, word]
}
