import type { Page } from '@playwright/test'
import { drag } from './drag'
import { loadMoreThan, retryFailedPage, readThreePages, retry, rows, titlesIn, waitForLists } from './feed'
import { expect, signIn, test, type Service } from './scene'

const pullDown = (page: Page) => drag(page, { x: 195, y: 240 }, { x: 195, y: 640 }, true)

async function failNext(service: Service, times = 1) {
  for (const file of ['discover.php', 'writing_community.php', 'banners.php'])
    await service.setNextReply({ file, drop: true, times })
}

test('the feed loads page by page; rows that were loaded before stay in place, and no row appears twice', async ({
  page,
  service,
}) => {
  await service.set('calls.1.deadline', '2025-02-30')
  await service.set('calls.2.pin_priority', 9)
  await service.set('calls.2.deadline', '2025-03-01')
  await page.goto('/')
  const pinned = rows(page).filter({ hasText: '渡口征文·写一盏不肯熄灭的灯' })
  await expect(pinned).toContainText('置顶')
  await expect(pinned).not.toContainText('截稿')

  expect((await readThreePages(page)).join()).not.toContain('龙鳞奖')
})

test('topics that load late do not move the rows that the user has already read', async ({
  page,
  service,
}) => {
  // The order of the feed is random, so the time and the random numbers are fixed.
  await page.clock.setFixedTime('2025-12-23T10:00:00')
  await page.addInitScript(() => (Math.random = () => 0.5))
  await service.setNextReply({ file: 'writing_community.php', action: 'list', held: true, times: 9 })
  await page.goto('/')
  await rows(page).nth(9).waitFor()
  await rows(page).nth(2).scrollIntoViewIfNeeded()
  const before = await titlesIn(page)
  const place = await rows(page).nth(2).boundingBox()
  await service.release()
  await expect.poll(() => rows(page).count()).toBeGreaterThan(20)
  const after = await titlesIn(page)
  expect(after.slice(0, 3)).toEqual(before.slice(0, 3))
  expect(await rows(page).nth(2).boundingBox()).toEqual(place)
  expect(after.slice(0, 10)).not.toEqual(before.slice(0, 10))
})

for (const { what, path, held, late = '.carousel button', below } of [
  { what: 'banners on the home page', path: 'index/index', held: { file: 'banners.php' }, below: '全民编辑' },
  {
    what: 'banners on the discover tab',
    path: 'legacy-discover/legacy-discover',
    held: { file: 'banners.php' },
    below: '置顶推荐',
  },
  {
    what: 'banners above the recommended works',
    path: 'discover/discover',
    held: { file: 'discover.php', action: 'get_home_data' },
    below: '置顶推荐',
  },
  {
    what: 'banners above the public libraries',
    path: 'discover/discover?tab=public_library',
    held: { file: 'discover.php', action: 'get_banners' },
    below: '必用',
  },
  {
    what: 'daily picks',
    path: 'discover/discover?tab=public_library',
    held: { file: 'discover.php', action: 'get_daily_recommendations' },
    late: '.pick',
    below: '榜单',
  },
])
  test(`${what} that load late do not move the content below them`, async ({ page, service }) => {
    await service.setNextReply({ ...held, held: true })
    await signIn(page, service)
    await page.goto(`/#/pages/${path}`)
    const content = page.getByText(below, { exact: true })
    const lateRows = page.locator(late)
    const before = await content.boundingBox()
    await expect(lateRows).toHaveCount(0)
    await service.release()
    await expect(lateRows.first()).toBeVisible()
    expect(await content.boundingBox()).toEqual(before)
  })

test('if the service fails, the feed keeps its rows and its scroll position', async ({ page, service }) => {
  await failNext(service, 9)
  await page.goto('/')
  await expect(page.getByText('文章与 OC 暂时无法加载')).toBeVisible()
  await service.reset()
  await retry(page).tap()
  await expect(rows(page).first()).toBeVisible()
  await expect(retry(page)).toBeHidden()
  await waitForLists(page)

  const before = await titlesIn(page)
  await failNext(service, 9)
  await pullDown(page)
  await expect(page.getByText('部分内容刷新失败，请重试')).toBeVisible()
  expect((await titlesIn(page)).slice(0, before.length)).toEqual(before)
  await service.reset()

  await loadMoreThan(page, before.length)
  await failNext(service)
  const read = await retryFailedPage(page)
  await expect(rows(page).nth(read - 1)).toBeInViewport()
})

test('pulling down the feed replaces most of its rows', async ({ page }) => {
  await page.goto('/')
  await expect.poll(() => rows(page).count()).toBeGreaterThan(20)
  const before = await titlesIn(page)
  await pullDown(page)
  const known = async () => (await titlesIn(page)).filter((title) => before.includes(title)).length
  await expect.poll(known).toBeLessThan(before.length / 2)
})

test('in the section 创作圈, the title of an answer opens its topic, and the rest of the row opens the answer', async ({
  page,
}) => {
  await page.goto('/')
  await page.getByRole('button', { name: '创作圈', exact: true }).tap()
  const answer = rows(page).filter({ hasText: '龙这个意象' })
  await answer.getByRole('button', { name: '龙这个意象' }).tap()
  await expect(page).toHaveURL(/community=%2Fwriting%3Fkind%3Ddiscussion%26post%3D3$/)
  await page.goBack()
  await answer.tap()
  await expect(page).toHaveURL(/post%3D3%26answer%3D502$/)
})

test('a user who has published a topic finds it in the section 创作圈 when they return', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/')
  await page.getByRole('button', { name: '创作圈', exact: true }).tap()
  await rows(page).nth(9).scrollIntoViewIfNeeded()
  await page.getByRole('button', { name: '发起话题' }).tap()
  const community = page.frameLocator('iframe[title=创作社区]:visible')
  await community.getByRole('textbox', { name: '话题标题' }).fill('雨夜的第一句怎么写')
  await community.getByRole('textbox', { name: '正文' }).fill('我总是从雨声写起。')
  await community.getByRole('button', { name: '发布话题' }).tap()
  await community.getByRole('button', { name: '返回创作圈' }).tap()
  await expect(rows(page).filter({ hasText: '雨夜的第一句怎么写' })).toBeInViewport()
})

test('the daily idea can be replaced by another one, or copied to start a new book', async ({
  page,
  service,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await signIn(page, service)
  await page.clock.install()
  await page.goto('/')
  const idea = page.getByText('镇上的钟慢了七分钟')
  await expect(idea).toBeVisible()
  await page.getByRole('button', { name: '换一个灵感' }).tap()
  await expect(idea).toBeHidden()
  await expect(page.getByText('她替人写情书为生')).toBeVisible()
  const start = page.getByRole('button', { name: '开书试试' })
  // The user taps 开书试试, and opens another page before the drawer for a new book appears. The drawer must not open on
  // that page.
  await page.clock.pauseAt(Date.now() + 60_000)
  await start.tap()
  await expect(page.getByText('已复制，正在跳转...')).toBeVisible()
  await page.getByRole('button', { name: '消息', exact: true }).tap()
  await page.clock.runFor(2000)
  await page.clock.resume()
  await page.getByRole('tab', { name: '未读' }).tap()
  await page.goBack()
  await start.dblclick()
  await expect(page.getByText('已复制，正在跳转...')).toBeVisible()
  await expect(page).toHaveURL(/novels\/novels$/)
  await expect(page.getByRole('dialog')).toContainText('创建新小说')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('她替人写情书为生')
})

test('a character that its creator deletes also disappears from the feed', async ({ page, service }) => {
  // The order of the feed is random, so the time and the random numbers are fixed.
  await page.clock.setFixedTime('2025-12-23T10:00:00')
  await page.addInitScript(() => (Math.random = () => 0.5))
  await signIn(page, service)
  await page.goto('/')
  await waitForLists(page)
  const deleted = rows(page).filter({ hasText: '沈渡' })
  await deleted.getByRole('heading').tap()
  await page.getByRole('button', { name: '角色设置' }).tap()
  await page.getByRole('button', { name: '删除角色' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await page.getByRole('button', { name: '我知道了' }).tap()
  await expect(rows(page).first()).toBeVisible()
  await expect(deleted).toBeHidden()
})

test.describe('on a small phone with the largest text', () => {
  test.use({ isMobile: true, viewport: { width: 320, height: 568 } })

  test('the button that opens the messages stays on the screen', async ({ page }) => {
    await page.goto('/')
    // Android's web view enlarges all text in the same way.
    await page.addStyleTag({ content: 'html > body { -webkit-text-size-adjust: 150% !important }' })
    await expect(page.getByLabel('消息', { exact: true })).toBeInViewport({ ratio: 1 })
  })
})
