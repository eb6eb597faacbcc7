import type { Page } from '@playwright/test'
import { drag } from './drag'
import { expect, test, type Service } from './scene'

const path = '/#/pages/legacy-discover/legacy-discover'
const cards = (page: Page) => page.getByRole('article')
const sessions = async (service: Service) =>
  (await service.requests('recommendation.php', 'get_feed')).map(({ url }) =>
    new URL(url).searchParams.get('session_id'),
  )

test('the discover tab opens a category; its recommendations load while scrolling, and start again after pulling down', async ({
  page,
  service,
}) => {
  await page.goto(path)
  await page.getByRole('navigation', { name: '分类' }).getByRole('button', { name: '世界大陆' }).tap()
  await expect(page.getByRole('tab', { name: '世界大陆', selected: true })).toBeVisible()
  await page.goBack()

  await expect(cards(page)).toHaveCount(20)
  await expect
    .poll(async () => {
      await cards(page).first().scrollIntoViewIfNeeded()
      await cards(page).last().scrollIntoViewIfNeeded()
      return cards(page).count()
    })
    .toBeGreaterThan(20)
  const [first, second] = await sessions(service)
  expect([first, Boolean(second)]).toEqual(['', true])

  await page.getByRole('navigation', { name: '功能' }).scrollIntoViewIfNeeded()
  await drag(page, { x: 195, y: 240 }, { x: 195, y: 640 }, true)
  await expect.poll(async () => (await sessions(service)).at(-1)).toBe('')
})

test('after a reload, banners come from the cache for five minutes', async ({ page, service }) => {
  const banner = page.locator('.carousel').getByRole('button').first()
  const fetched = async () => (await service.requests('banners.php')).length
  await page.clock.install()
  await page.goto(path)
  await expect(banner).toBeVisible()
  await page.reload()
  await expect(banner).toBeVisible()
  expect(await fetched()).toBe(1)
  await page.clock.fastForward('05:01')
  await page.reload()
  await expect.poll(fetched).toBe(2)
})

test('banners that load while the search page is open still change by themselves afterwards', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file: 'banners.php', held: true })
  await page.clock.install()
  await page.goto(path)
  await page.getByRole('button', { name: '搜索' }).tap()
  await expect(page).toHaveURL(/search\/search$/)
  await service.release()
  const slides = page.locator('.carousel__slide')
  await expect(slides).not.toHaveCount(0)
  await page.goBack()
  await expect(slides.first()).toBeInViewport()
  await page.clock.runFor(4500)
  await expect(slides.nth(1)).toBeInViewport()
})

test.describe('on a small phone with large text', () => {
  test.use({ isMobile: true, viewport: { width: 360, height: 640 } })

  test('the labels of the shortcuts do not run into each other', async ({ page }) => {
    await page.goto(path)
    // Android's web view enlarges all text in the same way.
    await page.addStyleTag({ content: 'html > body { -webkit-text-size-adjust: 150% !important }' })
    for (const name of ['功能', '分类']) {
      const shortcuts = page.getByRole('navigation', { name }).getByRole('button')
      await expect(shortcuts).toHaveCount(5)
      const isCutOff = (buttons: Element[]) =>
        buttons.some(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)
      await expect.poll(() => shortcuts.evaluateAll(isCutOff)).toBe(false)
    }
  })
})
