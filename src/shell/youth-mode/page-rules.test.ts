import { afterEach, expect, it } from 'vitest'
import { definePages, navigateTo, onStackChange, pageStack, reLaunch, switchTab } from '@/platform/pages'
import { pageTable } from '../page-table'
import { turnsBack } from './page-rules'
import { minorModeState } from './state'

definePages(pageTable, Object.fromEntries(pageTable.map(({ path }) => [path, async () => ({ default: {} })])))
onStackChange(turnsBack)
afterEach(() => (minorModeState.on = false))

const articles = 'discover'
it.each([
  ['a page of another site', 'webview/webview?url=https://a.example', ['profile', 'article-detail']],
  ['another article', 'article-detail/article-detail?id=5', ['profile', 'article-detail', 'article-detail']],
  ['a tab of the app', 'novels/novels', [articles]],
  ['the login page', 'login/login', ['profile', 'article-detail', 'login']],
])('a link in an article to %s', async (_, link, expected) => {
  await reLaunch('pages/profile/profile')
  await navigateTo('pages/article-detail/article-detail?id=4')
  minorModeState.on = true
  const open = link.startsWith('novels') ? switchTab : navigateTo
  void open(`pages/${link}`)
  // Before anything can be drawn.
  expect(pageStack.map(({ entry }) => entry.path.split('/')[1])).toEqual(expected)
})
