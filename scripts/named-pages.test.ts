import { expect, test } from 'vitest'
import { namedPages } from './named-pages'

const address = (name: string) => `pages/${name}/${name}`

test.each([
  ['novel-detail', 'chapter-read'],
  ['novel-list', 'novel-detail'],
  ['wallet', 'word-package-details'],
  ['character-detail', 'chat'],
  ['discover', 'world-detail'],
])('the pages that the app loads ahead while the user is on the page "%s" include "%s"', (page, next) =>
  expect(namedPages()[address(page)]).toContain(address(next)),
)
