import type { Page } from '@playwright/test'
import { fingerOn } from './drag'
import { loadMoreThan, retryFailedPage, readThreePages, retry, rows, titlesIn, waitForLists } from './feed'
import { test } from './hosted'
import { expect, signIn } from './scene'

/** The tests in this file open the front page of the community, which the service's website shows. */
const upcoming = (page: Page) => page.getByRole('complementary', { name: '近期征稿' })
const open = (page: Page) => page.goto('/')
const choose = (page: Page, name: string) =>
  page.getByRole('navigation', { name: '首页栏目' }).getByRole('link', { name, exact: true }).tap()

test('rows of the feed stay in place while more are loaded, and no row appears twice', async ({
  page,
  service,
}) => {
  await open(page)
  await readThreePages(page)
  await service.setNextReply({ file: 'discover.php', drop: true })
  await retryFailedPage(page)
})

test('when the feed has no more articles, each scroll to its end still requests one page of other works', async ({
  page,
  service,
}) => {
  const articles = Object.entries(await service.get('articles'))
  await service.set('articles', Object.fromEntries(articles.slice(0, 20)))
  await service.fill({ kind: 'posts', count: 12 })
  const asked = async () =>
    (await service.requests('discover.php', 'get_writing_sources')).map(({ url }) =>
      ['page', 'article_before'].map((name) => new URL(url, 'http://x').searchParams.get(name)).join(),
    )
  await open(page)
  await loadMoreThan(page, 0)
  await loadMoreThan(page, await rows(page).count())
  await service.setNextReply({ file: 'discover.php', drop: true })
  const scroll = async () => {
    await rows(page).first().scrollIntoViewIfNeeded()
    await rows(page).last().scrollIntoViewIfNeeded()
  }
  await scroll()
  await retry(page).tap()
  await expect(retry(page)).toBeHidden()
  await waitForLists(page)
  await scroll()
  await expect.poll(asked).toHaveLength(5)
  const [, , ...last] = await asked()
  expect(last).toEqual(['3,10~', '3,10~', '4,10~'])
})

test('posts of a section that arrive late do not appear in the section that the user has opened since', async ({
  page,
  service,
}) => {
  for (const file of ['discover.php', 'writing_community.php', 'banners.php'])
    await service.setNextReply({ file, held: true, times: file === 'writing_community.php' ? 3 : 1 })
  const late = page.waitForResponse(/get_writing_sources/)
  await page.goto('about:blank')
  await open(page)
  await expect.poll(() => service.requests('writing_community.php')).toHaveLength(3)
  await choose(page, 'OC')
  await expect(page.getByText('网站的 OC 栏目')).toBeVisible()
  await choose(page, '创作圈')
  await expect(rows(page).first()).toBeVisible()
  await service.release()
  await (await late).finished()
  await expect(rows(page).filter({ hasNotText: /写作讨论|求助问答/ })).toHaveCount(0)
  await expect(upcoming(page)).toBeHidden()

  await page.goBack()
  await expect(page.getByText('网站的 OC 栏目')).toBeVisible()
  await page.goBack()
  await expect(upcoming(page)).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL('about:blank')
})

test('pinned entries are at the top of the feed, and hidden entries and calls for submissions that have ended do not appear', async ({
  page,
  service,
}) => {
  await service.set('features.1001.pin_priority', 3)
  await service.set('features.1002.pin_priority', -1)
  await service.set('calls.2.deadline', '2025-03-01')
  for (let id = 3; id <= 33; id++) await service.set(`calls.${id}.archived`, true)
  await open(page)
  const pinned = rows(page).filter({ hasText: '第一章写完就卡住？' })
  await expect(pinned).toContainText('置顶')
  await expect(upcoming(page).getByRole('link')).toHaveText([/查看征稿机会/, /写一盏不肯熄灭的灯/])

  await expect
    .poll(async () => {
      await rows(page).last().scrollIntoViewIfNeeded()
      return (await titlesIn(page)).join()
    })
    .toContain('对话写得像说话')
  const titles = await titlesIn(page)
  const placeOf = (title: string) => titles.findIndex((text) => text.includes(title))
  expect(placeOf('第一章写完就卡住？')).toBeLessThan(3)
  expect(placeOf('对话写得像说话')).toBeGreaterThan(2)
  expect(placeOf('章节历史现在能对比')).toBe(-1)
  expect(placeOf('龙鳞奖')).toBe(-1)
})

test('if the service sends a title and pictures for the feed, a post is shown there with them', async ({
  page,
  service,
}) => {
  const images = ['desk.jpg', 'editor-headline-v1.png', 'none.png'].map(
    (name) => `/static/writing-v2/${name}`,
  )
  const layout = { title: '画里的渡口', template: 'gallery', images, image_count: 3 }
  await service.set('homePins', [
    { kind: 'help', id: 2, title: '渡口', reply_count: 4, answer_count: 0, layout },
  ])
  await open(page)
  const post = rows(page).first()
  await expect(post).toContainText(/画里的渡口.*3 图.*暂无回答/)
  await expect(post.locator('.feed-row__picture img')).toHaveCount(2)
})

test('a slow swipe changes the banner like a quick one', async ({ page }) => {
  const start = Date.now()
  await page.clock.install({ time: start })
  await open(page)
  const shown = page.getByRole('button', { name: /^第 \d 张$/ }).and(page.locator('.on'))
  await shown.waitFor()
  // The banner also changes by itself, every four seconds. Stop the clock right after such a change, so that the next
  // change can only come from the swipe.
  await page.clock.pauseAt(start + 600_000)
  await page.clock.runFor(500)
  const { x, y } = (await shown.boundingBox())!
  const finger = await fingerOn(page)
  await finger.press({ x, y: y - 40 })
  const first = (await shown.getAttribute('aria-label'))!
  for (const way of [20, 40, 60]) {
    await page.clock.runFor(150)
    await finger.moveTo({ x: x - way, y: y - 40 })
  }
  await finger.lift()
  await page.clock.runFor(1500)
  await expect(shown).not.toHaveAttribute('aria-label', first)
})

test('if the feed cannot be loaded, the page says so and offers a retry', async ({ page, service }) => {
  await service.setNextReply({
    file: 'discover.php',
    body: { code: 200, data: { article: { ready: false } } },
  })
  await service.setNextReply({ file: 'writing_community.php', drop: true, times: 3 })
  await page.addInitScript(() => (localStorage.user = '{"id": 1'))
  await service.set('banners.0.image', '/uploads/none.png')
  await open(page)
  await expect(page.getByText('文章与 OC 暂时无法加载')).toBeVisible()
  await retry(page).tap()
  await expect(rows(page).first()).toBeVisible()
  await expect(page.getByRole('link', { name: '消息' })).toHaveAttribute('href', '#/login')
  await expect(page.getByRole('button', { name: /^第 \d 张$/ })).toHaveCount(2)
})

test('banners and posts on the home page open pages of the website, and unsafe addresses are ignored', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.set('features.1001.pin_priority', 3)
  await service.set('features.1001.target_url', 'javascript:alert(1)')
  await service.set('banners.0.external_url', '//example.com')
  await service.set('banners.0.article_id', 9)
  await open(page)
  await expect(page.getByRole('link', { name: '消息' })).toHaveAttribute('href', '#/message-center')
  await expect(rows(page).filter({ hasText: '第一章写完就卡住？' }).locator('a[href]')).toHaveCount(0)

  await page.getByRole('button', { name: '渡口征文' }).tap()
  await expect(page.getByRole('heading', { name: '#/article/9' })).toBeVisible()
  await page.goBack()
  await upcoming(page).getByRole('link').nth(1).tap()
  await expect(page.getByRole('heading', { name: /^#\/writing\/calls\?call=\d+$/ })).toBeVisible()
  await page.goBack()
  await choose(page, '创作圈')
  await rows(page)
    .filter({ hasText: '龙这个意象' })
    .getByRole('link', { name: /^查看回答：龙这个意象/ })
    .tap()
  await expect(
    page.getByRole('heading', { name: '#/writing?kind=discussion&post=3&answer=502' }),
  ).toBeVisible()
})
