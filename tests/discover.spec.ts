import type { Page } from '@playwright/test'
import { button, expect, signIn, test } from './scene'

const open = (page: Page, query = '') => page.goto(`/#/pages/discover/discover${query}`)
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })
const cards = (page: Page) => page.getByRole('article')
const worlds = (page: Page, keyword: string) =>
  page.waitForResponse((reply) => new URL(reply.url()).searchParams.get('keyword') === keyword)

test('a late reply to an old search does not replace the results of the new one', async ({
  page,
  service,
}) => {
  await service.set('worlds.46.description', '龙族守着的渡口。')
  await open(page, '?tab=world')
  await expect(cards(page).filter({ hasText: '九州行旅图' })).toBeVisible()
  const field = page.getByPlaceholder('搜索世界大陆…')

  await service.setNextReply({ file: 'discover.php', action: 'get_co_create_feed', held: true })
  const late = worlds(page, '龙')
  await field.fill('龙')
  await expect
    .poll(async () => (await service.requests('discover.php', 'get_co_create_feed')).at(-1)!.url)
    .toContain('keyword=%E9%BE%99')
  await field.fill('龙族')
  await expect(cards(page)).toHaveText([/梧桐里/])
  await service.release()
  await late
  await expect(cards(page)).toHaveText([/梧桐里/])
})

test('the filter button shows the number of filters; they can be reset, and another tab starts without any', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file: 'worldview.php', action: 'get_era_dimensions', status: 500 })
  await open(page, '?tab=world')
  await page.getByRole('button', { name: '筛选' }).tap()
  await page.getByRole('button', { name: '蒸汽初鸣' }).tap()
  await page.getByRole('button', { name: '铁器机关' }).tap()
  await button(page, '确认').tap()
  await expect(cards(page)).toHaveCount(3)

  await button(page, '筛选 (2)').tap()
  const drawer = page.getByRole('dialog', { name: '筛选' })
  await button(page, '重置').tap()
  await expect(drawer.getByRole('button', { name: '全部', pressed: true })).toHaveCount(14)
  await drawer.getByRole('button', { name: '古风水墨' }).tap()
  await button(page, '确认').tap()
  await expect(button(page, '筛选 (1)')).toBeVisible()

  await button(page, '最热').tap()
  await page.getByRole('menuitemradio', { name: '最多共创' }).tap()
  await tab(page, '角色OC').tap()
  await expect(button(page, '筛选')).toBeVisible()
  await button(page, '最热').tap()
  await expect(page.getByRole('menuitemradio')).toHaveText(['最热', '最新', '最多赞', '飙升'])
  await page.touchscreen.tap(300, 500)
  await expect(page.getByRole('menu')).toBeHidden()
  await expect(page).toHaveURL(/discover\?tab=world$/)
})

test('in youth mode, the discover page shows only articles', async ({ page, service }) => {
  await signIn(page, service)
  await service.set('youthModes.1.on', true)
  await page.clock.setFixedTime(new Date('2025-12-23T10:00:00+08:00'))
  await page.goto('/#/pages/profile/profile')
  await expect(page.getByText('未成年人模式已开启')).toBeVisible()
  await page.reload()
  await open(page, '?tab=moment')
  await expect(page.getByText('🛡 未成年人模式 · 仅展示「文章分享」内容')).toBeVisible()
  const article = page.getByRole('button', { name: '写群像时怎样不让配角变成背景板' })
  await expect(article).toHaveText('写群像时怎样不让配角变成背景板置顶')
  await expect(page.getByRole('tab')).toHaveCount(0)
  await article.tap()
  await expect(page).toHaveURL(/article-detail\?id=2$/)
})

test('recommendations load page by page without repeats, and can be retried after a failure', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file: 'recommendation.php', action: 'get_feed', status: 500 })
  await open(page)
  await button(page, '加载失败，点击重试').tap()
  await expect(cards(page)).toHaveCount(20)

  const first = (await service.requests('recommendation.php', 'get_feed')).at(-1)!
  const repeated = await (await fetch(first.url)).json()
  await service.setNextReply({ file: 'recommendation.php', action: 'get_feed', body: repeated })
  await expect
    .poll(async () => {
      await cards(page).first().scrollIntoViewIfNeeded()
      await cards(page).last().scrollIntoViewIfNeeded()
      return cards(page).count()
    })
    .toBeGreaterThan(30)
  const texts = await cards(page).allTextContents()
  expect(new Set(texts).size).toBe(texts.length)
})

test('more works load as soon as the end of the shorter of the two columns is visible', async ({ page }) => {
  await open(page)
  const shorter = page.locator('.columns > :last-child').getByRole('article')
  for (const last of [9, 19]) {
    await shorter.nth(last).scrollIntoViewIfNeeded()
    await expect(shorter.nth(last + 1)).toBeAttached()
  }
})

test('the section OC (original characters) of the home page shows works of users, and the main navigation appears only once', async ({
  page,
}) => {
  await page.goto('/')
  await button(page, 'OC').tap()
  await expect(page.getByRole('tab')).toHaveText(['推荐', '角色OC', '世界大陆', '漫画故事'])
  await expect(page.getByRole('navigation', { name: '主导航' })).toHaveCount(1)
  await tab(page, '漫画故事').tap()
  await cards(page).filter({ hasText: '灯灭的那一夜' }).getByRole('button').first().tap()
  await expect(page).toHaveURL(/story-detail\?id=1$/)
})

for (const [place, address] of [
  ['the discover page', 'discover/discover?tab=world'],
  ['the results of a search', 'search/search?type=world&q=九州'],
])
  test(`a world that its creator deletes also disappears from ${place}`, async ({ page, service }) => {
    await signIn(page, service)
    await page.goto(`/#/pages/${address}`)
    const deleted = page.getByText('九州行旅图')
    await deleted.tap()
    await button(page, '世界设置').tap()
    await button(page, '删除世界').tap()
    await button(page, '确定').tap()
    await button(page, '我知道了').tap()
    await expect(page).not.toHaveURL(/world-detail/)
    await expect(deleted).toBeHidden()
  })
