import type { Page } from '@playwright/test'
import { expect, signIn, test } from './scene'

const rows = (page: Page) =>
  page
    .getByRole('main')
    .filter({ visible: true })
    .getByRole('button', { name: /（第.期）/ })
const failure = (page: Page) => page.getByRole('button', { name: '加载失败，点击重试' })

async function open(page: Page, address: string) {
  await page.goto('about:blank')
  await page.goto(address)
}

test('a list of articles asks signed-out users to sign in', async ({ page, service }) => {
  await page.goto('/articles/activity')
  await expect(page.getByText('您还未登录')).toBeVisible()
  await expect(page.getByText('登录后即可查看文章')).toBeVisible()
  await page.getByRole('button', { name: '立即登录' }).tap()
  await expect(page).toHaveURL(/login\/login$/)
  expect(await service.requests('articles.php')).toHaveLength(0)
})

test('a category loads ten more articles without moving the others, and is cached for five minutes', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/articles/activity')
  await expect(page.getByRole('heading', { name: '活动中心' })).toBeVisible()
  await expect(rows(page)).toHaveCount(10)

  const more = page.getByRole('button', { name: '加载更多' })
  await more.scrollIntoViewIfNeeded()
  const tenth = rows(page).nth(9)
  const place = await tenth.boundingBox()
  await service.setNextReply({ file: 'articles.php', action: 'list', status: 500, held: true })
  await more.tap()
  await expect(page.getByText('加载中...')).toBeVisible()
  await expect(rows(page)).toHaveCount(10)
  await service.release()
  await failure(page).tap()
  await expect(rows(page)).toHaveCount(20)
  expect(await tenth.boundingBox()).toEqual(place)

  const asked = () => service.requests('articles.php', 'list')
  const before = (await asked()).length
  await open(page, '/articles/activity')
  await expect(rows(page)).toHaveCount(20)
  await expect(more).toBeHidden()
  expect(await asked()).toHaveLength(before)

  await page.evaluate(() => {
    const kept = JSON.parse(localStorage.articles_list_activity)
    localStorage.articles_list_activity = JSON.stringify({ ...kept, timestamp: kept.timestamp - 300_000 })
  })
  await open(page, '/articles/activity')
  await expect(rows(page)).toHaveCount(10)
  await expect(more).toBeVisible()
})

test('a list of articles that the service refuses shows an error, and is not cached as an empty list', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.setNextReply({ file: 'articles.php', body: { success: false, msg: 'busy' }, times: 2 })
  for (const address of ['/articles/activity', '/#/pages/search/search-result?keyword=期']) {
    await open(page, address)
    await expect(failure(page)).toBeVisible()
  }
  await failure(page).tap()
  await expect(rows(page)).toHaveCount(10)
  await open(page, '/articles/activity')
  await expect(rows(page)).toHaveCount(10)
})

test('an article search shows the number of results, and a new search replaces it', async ({ page }) => {
  await page.goto('/#/pages/search/search-result?keyword=期')
  await expect(page.getByText('搜索"期"共找到25篇文章')).toBeVisible()
  for (const count of [10, 20, 25]) {
    await expect(rows(page)).toHaveCount(count)
    await rows(page).last().scrollIntoViewIfNeeded()
  }
  await expect(page.getByText('没有更多了')).toBeVisible()

  const field = page.getByPlaceholder('搜索文章')
  await field.fill('  100%&a=接力 ')
  await field.press('Enter')
  await expect(page.getByText('搜索"100%&a=接力"共找到0篇文章')).toBeVisible()
  await expect(page.getByText('未找到相关文章')).toBeVisible()
  await page.getByPlaceholder('搜索文章').fill('接力')
  await page.getByRole('button', { name: '搜索', exact: true }).tap()
  await expect(rows(page)).toHaveCount(5)
  await rows(page).first().tap()
  await expect(page).toHaveURL(/article-detail\?id=/)
  await page.goBack()
  await expect(rows(page)).toHaveCount(5)
  await page.getByRole('button', { name: '返回' }).tap()
  await expect(page).toHaveURL(/index\/index$/)
})
