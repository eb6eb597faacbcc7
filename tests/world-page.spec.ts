import type { Page } from '@playwright/test'
import { drag, near, pinch } from './drag'
import { logIn } from './log-in'
import { expireLogin, expect, signIn, test, type Service } from './scene'

const button = (page: Page, name: string) => page.getByRole('button', { name })
/** The marker of 听雨楼 on the map. Without `exact`, the cards of characters who belong to 听雨楼 would match, too. */
const tower = (page: Page) => page.getByRole('button', { name: '听雨楼', exact: true })
const world = '/#/pages/world-detail/world-detail?id='

async function openMap(page: Page, service: Service, id = 1) {
  await signIn(page, service)
  await page.goto(world + id)
  await button(page, '查看完整地图').tap()
}

test('the map of a world can be moved and zoomed, and shows details of its places', async ({
  page,
  service,
}) => {
  const markers = [
    { name: '无名渡', desc: '', x_pct: 50, y_pct: 50 },
    { name: '听雨楼', desc: '楼里只收一场雨的故事。', x_pct: 56, y_pct: 44, w_pct: 8, h_pct: 4 },
  ]
  await service.setNextReply({
    file: 'worldview.php',
    action: 'get_map_markers',
    body: { code: 200, data: { markers } },
  })
  await openMap(page, service)
  const hint = page.getByText('双指缩放 · 拖动查看 · 点击标签查看详情')
  await expect(hint).toBeVisible()

  await button(page, '无名渡').tap()
  await expect(page.getByText('暂无介绍')).toBeVisible()
  await expect(hint).toBeHidden()
  await tower(page).tap()
  await expect(page.getByText('楼里只收一场雨的故事。')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('楼里只收一场雨的故事。')).toBeHidden()
  await expect(hint).toBeVisible()

  const map = page.getByRole('img', { name: '世界地图' })
  await pinch(page, 330, 100)
  await expect(map).toBeInViewport({ ratio: 1 })
  const before = (await map.boundingBox())!
  await drag(page, { x: 100, y: 600 }, { x: 160, y: 560 }, true)
  await expect.poll(() => map.boundingBox()).toMatchObject(near(before.x + 60, before.y - 40))
  await pinch(page, 15, 375)
  await expect.poll(async () => Math.round((await map.boundingBox())!.width)).toBe(5 * 1365)

  await page.goBack()
  await expect(map).toBeHidden()
  await expect(page.getByText('世界介绍')).toBeVisible()
})

test('a mouse can drag the map, and its wheel zooms in on the pointer', async ({ page, service }) => {
  await openMap(page, service)
  const map = page.getByRole('img', { name: '世界地图' })
  await expect(map).toBeVisible()
  const before = (await map.boundingBox())!
  const point = { x: before.x + before.width / 2, y: 400 }
  await page.mouse.move(point.x, point.y)
  await page.mouse.wheel(0, -200)
  await expect.poll(async () => (await map.boundingBox())!.width).toBeGreaterThan(before.width * 1.1)
  const zoomed = (await map.boundingBox())!
  expect(zoomed.x + zoomed.width / 2).toBeCloseTo(point.x, 0)

  // The markers move with the map.
  const place = (await tower(page).boundingBox())!
  await drag(page, { x: 200, y: 300 }, { x: 150, y: 420 })
  await expect.poll(() => map.boundingBox()).toMatchObject(near(zoomed.x - 50, zoomed.y + 120))
  expect((await tower(page).boundingBox())!.x).toBeCloseTo(place.x - 50, 0)
})

test('a world without a map offers no download, and a map that failed to load can be retried', async ({
  page,
  service,
}) => {
  await openMap(page, service, 5)
  await expect(page.getByRole('dialog').getByText('暂无世界地图')).toBeVisible()
  await button(page, '下载地图').tap()
  await expect(page.getByText('暂无地图可下载')).toBeVisible()

  const picture = '**/map/1.svg'
  await page.route(picture, (route) => route.abort())
  await page.goto(world + 1)
  await button(page, '查看完整地图').tap()
  const retry = page.getByText('加载失败，点击重试')
  await expect(retry).toBeVisible()
  await button(page, '下载地图').tap()
  await expect(page.getByText('保存失败')).toBeVisible()
  await page.unroute(picture)
  await retry.tap()
  await expect(page.getByRole('img', { name: '世界地图' })).toBeVisible()
  const saved = page.waitForEvent('download')
  await button(page, '下载地图').tap()
  expect((await saved).suggestedFilename()).toContain('九州行旅图')
})

test('a user whose login has expired is asked to log in before a world opens', async ({ page, service }) => {
  await signIn(page, service)
  await page.goto(`${world}2`)
  await button(page, '点赞').waitFor()
  // Waits for the relationships, which the page loads last. Otherwise one of the page's own requests might notice the
  // expired login before the user's tap does.
  await expect.poll(() => service.requests('worldview.php', 'get_world_relationships')).toHaveLength(1)
  await expireLogin(page, service)
  await button(page, '点赞').tap()
  await expect(page.getByText('登录已过期，请重新登录')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('登录后免费获取AI创作灵感')).toBeVisible()

  await page.goto(`${world}1`)
  await expect(page.getByText('请先登录后再查看世界详情')).toBeVisible()
  await button(page, '确定').tap()
  await logIn(page)
  await expect(page.getByText('世界介绍')).toBeVisible()
  await expect(page.getByText('半盏灯')).toBeVisible()
})

test('a guest who follows a link to a world sees it after the login', async ({ page }) => {
  await page.goto(`${world}1`)
  await button(page, '确定').tap()
  await logIn(page)
  await expect(page.getByText('世界介绍')).toBeVisible()
})

test('a world that failed to load says why, and a like that the service refuses is taken back', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const stored = await service.get('worlds.2')
  await service.set('worlds.2', undefined)
  await page.goto(`${world}2`)
  await expect(page.getByText('世界不存在或已被删除')).toBeVisible()
  await service.set('worlds.2', stored)
  await button(page, '重新加载').tap()

  const like = button(page, '点赞')
  await expect(like).toHaveText('1.9k')
  for (const [body, text] of [
    [{ code: 429, msg: '请稍后再试' }, '请稍后再试'],
    ['<html>维护中</html>', '操作失败'],
  ]) {
    await service.setNextReply({ file: 'worldview.php', action: 'toggle_worldview_like', body })
    await like.tap()
    await expect(page.getByText(text as string)).toBeVisible()
    await button(page, '我知道了').tap()
    await expect(like).toHaveAttribute('aria-pressed', 'false')
  }
  await expect(like).toHaveText('1.9k')
  // The reply to the first tap of a double tap may arrive before the second tap, which must not take the like back.
  const isLiked = () => document.querySelector('[aria-label=点赞][aria-pressed=true]')
  const { x, y } = (await like.boundingBox())!
  const likes = async () => (await service.requests('worldview.php', 'toggle_worldview_like')).length
  const before = await likes()
  await page.touchscreen.tap(x + 9, y + 9)
  await page.waitForFunction(isLiked)
  await page.touchscreen.tap(x + 9, y + 9)
  await like.tap()
  await expect(like).toHaveAttribute('aria-pressed', 'false')
  expect(await likes()).toBe(before + 2)
  // The reply may confirm the like without the new state and count.
  const yes = { lose: true, status: 200, body: { code: 200, msg: '操作成功' } }
  await service.setNextReply({ file: 'worldview.php', action: 'toggle_worldview_like', ...yes })
  await like.tap()
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  await expect(like).toHaveText('1.9k')
})

test('stories are searched when the user stops typing, and a late reply to an earlier filter is ignored', async ({
  page,
  service,
}) => {
  const start = new Date('2026-01-05T10:00:00+08:00').getTime()
  await page.clock.install({ time: start })
  await signIn(page, service)
  await page.goto('/world/1/stories')
  await expect(page.getByText('半盏灯')).toBeVisible()
  const searchedKeywords = async () =>
    (await service.requests('worldview.php', 'get_world_stories'))
      .map(({ url }) => new URL(url, service.origin).searchParams.get('keyword'))
      .filter(Boolean)

  const field = page.getByPlaceholder('搜索故事')
  await page.clock.pauseAt(start + 600_000)
  for (const text of ['龙', '龙灯', '龙灯夜']) {
    await field.fill(text)
    await page.clock.runFor(499)
  }
  expect(await searchedKeywords()).toEqual([])
  await page.clock.runFor(1)
  await page.clock.resume()
  await expect(page.getByText('已加载全部 1 个故事')).toBeVisible()
  expect(await searchedKeywords()).toEqual(['龙灯夜'])
  await button(page, '清空').tap()
  await expect(page.getByText('半盏灯')).toBeVisible()

  const late = { list: [{ id: 900, title: '迟来的故事' }], total: 1, has_more: false }
  await service.setNextReply({
    file: 'worldview.php',
    action: 'get_world_stories',
    held: true,
    body: { code: 200, data: late },
  })
  const overtaken = page.waitForResponse(/get_world_stories.*gender=1/)
  await page.getByRole('tab', { name: '男频' }).tap()
  await page.getByRole('tab', { name: '女频' }).tap()
  await expect(page.getByText('半盏灯')).toBeVisible()
  await service.release()
  await (await overtaken).finished()
  await expect(page.getByText('半盏灯')).toBeVisible()
  await expect(page.getByText('迟来的故事')).toBeHidden()

  await button(page, '筛选').tap()
  await page.getByRole('dialog').getByRole('button', { name: '悬疑' }).tap()
  await button(page, '完成').tap()
  await expect(button(page, '不再只看悬疑')).toBeVisible()
  await expect(page.getByText('半盏灯')).toBeHidden()
})

test('characters that failed to load can be retried, and are not reported as an empty list', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.setNextReply({ file: 'worldview.php', action: 'get_main_characters', drop: true })
  await page.goto('/world/1/characters')
  await page.getByText('加载失败，点击重试').tap()
  await expect(page.getByText('沈渡')).toBeVisible()
  await page.getByRole('tab', { name: '女性角色' }).tap()
  await expect(page.getByText('沈渡')).toBeHidden()
  await expect(page.getByText('苏晴')).toBeVisible()

  await page.goto('/world/4/characters')
  await expect(page.getByText('暂无主角色')).toBeVisible()
})

test('a user who has scrolled down the list of characters sees the search field after a tap on the search icon', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/world/1/characters')
  await page.getByText('共 27 位主角色').scrollIntoViewIfNeeded()
  await button(page, '搜索').tap()
  const field = page.getByPlaceholder('搜索角色名称、身份、简介')
  await expect(field).toBeFocused()
  await expect(field).toBeInViewport()
})
