import { expect, it } from 'vitest'
import { wordsText } from './package-words'

it.each([
  [8000, '8,000'],
  [12_000, '1.2万'],
  [15_000, '1.5万'],
  [100_000, '10万'],
])('%d words read %s', (words, text) => {
  expect(wordsText(words)).toBe(text)
})
