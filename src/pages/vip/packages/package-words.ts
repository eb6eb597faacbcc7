/** 8,000, 1.5万, 10万. */
export function wordsText(words: number): string {
  const count = Math.trunc(words)
  return count < 10_000 ? count.toLocaleString('en-US') : `${Number((count / 10_000).toFixed(1))}万`
}
