import { expect, it } from 'vitest'
import { creditsText } from './credits-text'

it.each([
  [8000, '8,000'],
  [12_000, '1.2万'],
  [15_000, '1.5万'],
  [100_000, '10万'],
])('%d credits are shown as %s', (words, text) => {
  expect(creditsText(words)).toBe(text)
})
