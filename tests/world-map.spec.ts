import type { Locator, Page } from '@playwright/test'
import { picture } from '../service/core/pictures'
import { logIn } from './log-in'
import { button, expireLogin, expect, timeoutAfterSuccess, test, type Service } from './scene'
import { openArchive, openMapStyles } from './world'

const map = (page: Page) => page.getByRole('region', { name: '已生成的世界地图' })
const status = { file: 'image_task.php', action: 'check_status' }

async function drawMap(page: Page) {
  await button(page, '古风水墨').tap()
  await button(page, '生成地图').tap()
  await expect(page.getByText('将消耗 10000 字包生成世界地图')).toBeVisible()
  await button(page, '确认生成').tap()
}

async function beginWorld(page: Page) {
  await button(page, '新建').tap()
  await page.getByRole('radio', { name: '创作世界' }).tap()
  await button(page, '开始创建').tap()
}

/**
 * Advances the clock until `awaited` is visible, so that the page can ask for its map many times without real pauses.
 * Each step is one second, because messages disappear after three.
 */
async function passTime(page: Page, awaited: Locator) {
  await expect(async () => {
    await page.clock.runFor(1000)
    expect(await awaited.isVisible()).toBe(true)
  }).toPass({ intervals: [100] })
}

const credits = (service: Service) => service.get('users.1.word_count')

test('a map is drawn in the chosen style, even if the service cannot be reached for a while', async ({
  page,
  service,
}) => {
  await openMapStyles(page, service)
  const before = await credits(service)
  await button(page, '生成地图').tap()
  await expect(page.getByText('请先选择地图风格')).toBeVisible()

  // If the login has expired, the login page opens without a question about the price.
  await button(page, '古风水墨').tap()
  await expireLogin(page, service)
  await button(page, '生成地图').tap()
  await logIn(page)

  await service.setNextReply({ ...status, drop: true, times: 3 })
  await service.setNextReply({ file: 'worldview.php', action: 'check_map_cost', held: true })
  await page.clock.install()
  await button(page, '生成地图').tap()
  await button(page, '航海羊皮纸').tap()
  await service.release()
  await button(page, '确认生成').tap()
  await expect(page.getByText('正在绘制世界地图...')).toBeVisible()
  const orders = () => service.requests('image_task.php', 'submit')
  await expect
    .poll(async () => (await orders()).map(({ body }) => Number(body.params.map_style)))
    .toEqual([2])
  await passTime(page, map(page))
  expect(await credits(service)).toBe(before - 10_000)

  await button(page, '返回修改配置').tap()
  await button(page, '使用已生成的地图').tap()
  await map(page).getByText('查看完整地图').tap()
  await expect(page.getByRole('dialog', { name: '世界地图' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '世界地图' })).toBeHidden()
  await expect(map(page)).toBeVisible()
})

test('a paid map is still there when the user comes back, until they choose to start a new world', async ({
  page,
  service,
}) => {
  await openMapStyles(page, service)
  await service.set('imageTaskPolls', 1000)
  await drawMap(page)
  await expect(page.getByText('正在绘制世界地图...')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('地图仍在绘制')).toBeVisible()
  await button(page, '确定').tap()
  await expect(page.getByRole('heading', { name: '创作中心' })).toBeVisible()
  await service.set('imageTasks.1.polls', 0)

  await page.goto('/co-create/worldview/create')
  await button(page, '继续创造').tap()
  await expect(map(page)).toBeVisible()
  expect(await service.requests('image_task.php', 'submit')).toHaveLength(1)

  await page.goBack()
  await expect(page.getByText('世界地图会为您保留')).toBeVisible()
  await button(page, '确定').tap()
  await service.set('users.1.word_count', 0)
  await beginWorld(page)
  await button(page, '去开通').tap()
  await expect(page).toHaveURL(/vip$/)
  await button(page, '创作中心').tap()
  await beginWorld(page)
  await expect(page.getByText('重新开始会放弃已填写的设定、世界地图')).toBeVisible()
  await button(page, '重新开始').tap()
  await expect(button(page, '下一步：定义规则')).toBeDisabled()
})

test('a map that takes too long is fetched later, without paying again', async ({ page, service }) => {
  await openMapStyles(page, service)
  await service.set('imageTaskPolls', 1000)
  await page.clock.install()
  await drawMap(page)
  await expect.poll(() => service.requests(status.file, status.action)).toHaveLength(1)
  await page.clock.fastForward(300_000)
  const late = page.getByText('地图生成出错: timeout')
  await passTime(page, late)

  // After 30 minutes, the user taps 生成地图 (draw a map) again. Before the app offers to pay for another map, it asks
  // the service whether the first map is finished. This request fails, so the app offers nothing yet.
  await page.clock.fastForward(1_800_000)
  await expect(late).toBeHidden()
  await service.setNextReply({ ...status, drop: true, held: true })
  await button(page, '生成地图').tap()
  await expect(page.getByText('正在绘制世界地图...')).toBeVisible()
  await service.release()
  await passTime(page, late)

  // This time the app reaches the service and learns that the first map is not finished. So it asks the user whether
  // to pay for another map.
  await button(page, '生成地图').tap()
  const wait = button(page, '再等等')
  await passTime(page, wait)
  await expect(page.getByText('再次生成会另外扣费')).toBeVisible()
  await wait.tap()

  await service.set('imageTasks.1.polls', 0)
  await button(page, '生成地图').tap()
  await passTime(page, map(page))
  expect(await service.requests('image_task.php', 'submit')).toHaveLength(1)
})

test('after a lost reply the user is asked before paying for another map, and the first map is found once it is finished', async ({
  page,
  service,
}) => {
  await openMapStyles(page, service)
  const before = await credits(service)
  await service.set('imageTaskPolls', 1000)
  await service.setNextReply({ file: 'image_task.php', action: 'submit', ...timeoutAfterSuccess })
  await drawMap(page)
  await expect(page.getByText('没有收到答复，内容可能仍在生成')).toBeVisible()
  await button(page, '我知道了').tap()

  // After a restart, the app still knows that a map was requested and no reply has arrived.
  await page.reload()
  await button(page, '生成地图').tap()
  await expect(page.getByText('再次生成会另外扣费')).toBeVisible()
  await button(page, '再等等').tap()
  const world = { map_image_cover: picture(1365, 1024, '听潮洲', 'map') }
  await service.setNextReply({ file: 'worldview.php', action: 'detail', body: { code: 200, data: world } })
  await button(page, '生成地图').tap()
  await expect(page.getByText('上一张地图已经画好，无需再次付费')).toBeVisible()
  await expect(map(page)).toBeVisible()
  expect(await credits(service)).toBe(before - 10_000)
})

test('a finished map appears even if the service has deleted the task that has drawn it', async ({
  page,
  service,
}) => {
  await openMapStyles(page, service)
  await service.set('imageTaskPolls', 1000)
  await drawMap(page)
  await expect.poll(() => service.requests(status.file, status.action)).toHaveLength(1)
  await service.set('worldDrafts.1001.map_image_original', picture(1365, 1024, '听潮洲', 'map'))
  await service.setNextReply({ ...status, status: 404, body: { code: 404, msg: '任务不存在' } })
  await expect(map(page)).toBeVisible()
})

test('the user is told why no map was drawn, and can try again', async ({ page, service }) => {
  await openMapStyles(page, service)
  const before = await credits(service)
  const refused = { status: 400, body: { code: 400 } }
  await service.setNextReply({ file: 'image_task.php', action: 'submit', ...refused })
  await drawMap(page)
  await expect(page.getByText('地图生成出错: 提交失败')).toBeVisible()
  // After an error 500 the service may still be drawing the map, so the app warns the user before they pay for
  // another one.
  const busy = { status: 500, body: { code: 500, msg: '服务器繁忙' } }
  await service.setNextReply({ file: 'image_task.php', action: 'submit', ...busy })
  await drawMap(page)
  await expect(page.getByText('地图生成出错: 服务器繁忙')).toBeVisible()

  await service.set('imageTaskPolls', 0)
  await service.set('imageTaskFailure', '大陆之间没有留出海峡')
  await button(page, '生成地图').tap()
  await button(page, '仍要生成').tap()
  await button(page, '确认生成').tap()
  await expect(page.getByText('地图生成出错: 大陆之间没有留出海峡')).toBeVisible()
  expect(await credits(service)).toBe(before)

  await service.set('imageTaskFailure', '')
  await page.route('**/uploads/drawn/**', (route) => route.abort())
  await drawMap(page)
  await expect(map(page).getByText('加载失败，点击重试')).toBeVisible()
  await page.unroute('**/uploads/drawn/**')
  await map(page).getByText('加载失败，点击重试').tap()
  await expect(map(page).getByText('查看完整地图')).toBeVisible()
})

test('a new map replaces the old one only when it is finished', async ({ page, service }) => {
  await openArchive(page, service)
  const picture = page.getByRole('region', { name: '世界地图' }).locator('img')
  const first = (await picture.getAttribute('src'))!
  const overview = page.getByRole('textbox', { name: '世界概览' })
  await overview.fill('潮水退去的那一天，灯先灭了。')
  const drawAnother = async () => {
    await button(page, '重新生成地图 (-10000字)').tap()
    await expect(page.getByText('确认重新生成？将消耗相应字数')).toBeVisible()
    await expect(page.getByText('现有的世界地图会被替换')).toBeVisible()
    await button(page, '确定').tap()
  }

  await service.set('imageTaskPolls', 0)
  await service.setNextReply({ ...status, body: { code: 200, data: { status: 3 } } })
  await drawAnother()
  await expect(page.getByText('生成失败')).toBeVisible()
  await expect(picture).toHaveAttribute('src', first)
  await expect(overview).toHaveValue('潮水退去的那一天，灯先灭了。')

  await drawAnother()
  await expect(page.getByText('世界创造完成')).toBeVisible()
  await expect(picture).not.toHaveAttribute('src', first)
  await expect(page.getByText('潮水退去的那一天，灯先灭了。')).toBeVisible()
})
