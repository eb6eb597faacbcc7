import { expect, test } from './scene'
import { setAppVisible } from './show-app'

test('a fresh start shows the home tab without asking for a login', async ({ page }) => {
  await page.goto('/')
  for (const tab of ['首页', '发现', '创作中心', '会员', '我的'])
    await expect(page.getByText(tab, { exact: true }).first()).toBeVisible()
  await expect(page).toHaveURL(/#\/pages\/index\/index$/)
})

test('the first page does not fade in again when the user leaves the app and returns', async ({ page }) => {
  await page.goto('/')
  await expect(page.getByText('创作中心', { exact: true })).toBeVisible()
  await setAppVisible(page, false)
  await setAppVisible(page, true)
  await expect(page.locator('[data-page="pages/index/index"]')).toHaveCSS('animation-name', 'none')
})

test('the first page does not fade in again when the app offers an update above it', async ({
  page,
  service,
}) => {
  await service.set('release.has_update', true)
  await page.goto('/')
  await expect(page.getByText('发现新版本')).toBeVisible()
  await expect(page.locator('[data-page="pages/index/index"]')).toHaveCSS('animation-name', 'none')
})

test('an article of the feed opens even if no more files of the app can be loaded, because its page was loaded in advance', async ({
  page,
}) => {
  await page.goto('/')
  // The app loads the article page in advance, and then the iframe of the writing community. Once this iframe exists,
  // the files of the article page have arrived.
  await page.locator('iframe').waitFor({ state: 'attached' })
  await page.route('**/assets/**', (route) => route.abort())
  const title = '开篇三百字'
  await page.locator('article').filter({ hasText: title }).tap()
  await expect(page.getByRole('heading', { name: title })).toBeVisible()
})
