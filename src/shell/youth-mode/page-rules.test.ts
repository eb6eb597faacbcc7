import { afterEach, expect, it } from 'vitest'
import { definePages, navigateTo, onStackChange, pageStack, reLaunch, switchTab } from '@/platform/pages'
import { pageTable } from '../page-table'
import { goBackIfForbidden } from './page-rules'
import { minorModeState } from './state'

definePages(pageTable, Object.fromEntries(pageTable.map(({ path }) => [path, async () => ({ default: {} })])))
onStackChange(goBackIfForbidden)
afterEach(() => (minorModeState.on = false))

const articles = 'discover'
it.each([
  [
    'an article cannot open another website',
    'webview/webview?url=https://a.example',
    ['profile', 'article-detail'],
  ],
  [
    'an article can open another article',
    'article-detail/article-detail?id=5',
    ['profile', 'article-detail', 'article-detail'],
  ],
  ['a link to a tab of the app opens the list of articles instead', 'novels/novels', [articles]],
  ['an article can open the login page', 'login/login', ['profile', 'article-detail', 'login']],
])('in youth mode, %s', async (_, link, expected) => {
  await reLaunch('pages/profile/profile')
  await navigateTo('pages/article-detail/article-detail?id=4')
  minorModeState.on = true
  const open = link.startsWith('novels') ? switchTab : navigateTo
  void open(`pages/${link}`)
  // The test does not wait here, because a forbidden page must be closed before it can be painted.
  expect(pageStack.map(({ entry }) => entry.path.split('/')[1])).toEqual(expected)
})
