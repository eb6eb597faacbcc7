import type { Page } from '@playwright/test'
import { logIn } from './log-in'
import { button, expireLogin, expect, timeoutAfterSuccess, signIn, test, type Service } from './scene'

const file = 'creator_center.php'
const tile = (page: Page, name: string) =>
  page.getByRole('button', { name }).filter({ has: page.locator('b') })
const retry = (page: Page) => button(page, '加载失败，点击重试')
const dismiss = (page: Page) => button(page, '我知道了').click()

async function open(page: Page, service: Service, query = '') {
  await signIn(page, service)
  await page.goto(`/#/pages/creator-center/creator-center${query}`)
}

test('a double tap claims the reward of a level once, and the user gets its points', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/vip/vip')
  await page.getByRole('button', { name: /^等级奖励/ }).click()
  const levels = page.getByRole('tab', { name: '等级奖励' })
  await expect(levels).toHaveAttribute('aria-selected', 'true')
  await expect(levels).toHaveText('等级奖励1')
  await expect(page.getByText('再获得 320 经验， 即可解锁「Lv.5 长夜掌灯」的限定奖励')).toBeVisible()
  await expect(tile(page, '万里惊鸿')).toContainText('1.2万 经验还差 1.0万')

  await tile(page, '渡口执笔').click()
  await button(page, '立即领取').dblclick()
  await expect(page.getByText('领取成功，已发放到你的账号')).toBeVisible()
  await dismiss(page)
  await expect(button(page, '立即领取')).toHaveCount(0)
  await page.mouse.click(195, 20)
  await expect(button(page, '关闭')).toHaveCount(0)
  await expect(tile(page, '渡口执笔')).toContainText('已领取')
  await expect(levels).toHaveText('等级奖励')
  await expect(page.getByRole('button', { name: '1320 积分商城' })).toBeVisible()
  expect(await service.requests(file, 'claim_level_reward')).toHaveLength(1)
})

test('an achievement counts as claimed only if the service has given its reward', async ({
  page,
  service,
}) => {
  await open(page, service)
  const claim = { file, action: 'claim_achievement_reward' }
  const failed = '领取失败，请稍后重试'
  await expect(page.getByText('已达成 9 个 · 待领取 2 个 · 已领取 7 个')).toBeVisible()
  await tile(page, '十章不辍').click()
  for (const [reply, message] of [
    [{ body: { code: 500, msg: '奖励正在盘点' } }, '奖励正在盘点'],
    [{ body: { code: 1 } }, '领取失败'],
    [{ drop: true }, failed],
    [{ status: 502, body: '<html>' }, failed],
  ] as const) {
    await service.setNextReply({ ...claim, ...reply })
    await button(page, '立即领取').click()
    await expect(page.getByText(message, { exact: true })).toBeVisible()
    await dismiss(page)
  }
  // The service gives the reward, but its reply is lost.
  await service.setNextReply({ ...claim, ...timeoutAfterSuccess })
  await button(page, '立即领取').click()
  await expect(page.getByText('领取成功，已发放到你的账号')).toBeVisible()
  await dismiss(page)
  await expect(button(page, '已领取').last()).toBeDisabled()
  await button(page, '关闭').click()
  await expect(page.getByText('已达成 9 个 · 待领取 1 个 · 已领取 8 个')).toBeVisible()
  await page.getByRole('radio', { name: '可领取' }).click()
  await expect(tile(page, '百人提灯')).toBeVisible()
  await expect(tile(page, '十章不辍')).toHaveCount(0)
})

test('a level, balance or list of rewards that failed to load is not shown as empty and can be retried', async ({
  page,
  service,
}) => {
  for (const action of ['get_overview', 'get_level_config_list', 'get_achievement_list'])
    await service.setNextReply({ file, action, body: { code: 500, msg: '服务繁忙' } })
  await open(page, service, '?tab=level')
  await expect(retry(page)).toHaveCount(2)
  await expect(page.getByText('Lv.—')).toBeVisible()
  await expect(page.getByRole('button', { name: '— 积分商城' })).toBeVisible()
  await retry(page).last().click()
  await expect(tile(page, '渡口执笔')).toContainText('可领取')
  await expect(page.getByText('¥268.40')).toBeVisible()
  await page.getByRole('tab', { name: '我的成就' }).click()
  await retry(page).click()
  await expect(tile(page, '十章不辍')).toBeVisible()
})

test('a user whose login has expired logs in once and then sees the whole creator centre', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/vip/vip')
  await expect(page.getByRole('button', { name: /^成就奖励/ })).toBeVisible()
  await expireLogin(page, service)
  await page.getByRole('button', { name: /^成就奖励/ }).click()
  await expect(page.getByText('登录已过期，请重新登录')).toBeVisible()
  await logIn(page)
  await expect(page.getByText('距离 Lv.5 长夜掌灯 还需 320 经验')).toBeVisible()
  await expect(tile(page, '十章不辍')).toBeVisible()
})

test('a user whose login has expired can leave the creator centre without logging in', async ({
  page,
  service,
}) => {
  await open(page, service)
  await expect(tile(page, '十章不辍')).toBeVisible()
  await expireLogin(page, service)
  await button(page, '经验记录').click()
  await expect(page.getByText('登录已过期，请重新登录')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('navigation', { name: '主导航' }).first()).toBeVisible()
})

test('if the database of the service is incomplete, a warning in the creator centre names the missing tables and columns', async ({
  page,
  service,
}) => {
  await service.set('creatorGaps', { tables: ['levels', 'rewards'], columns: ['exp'] })
  await open(page, service)
  await expect(page.getByRole('alert')).toContainText('缺少数据表：levels、rewards；users 缺少字段：exp')
})

test('a user who has looked at an achievement and then opens the levels stays where the page was scrolled to', async ({
  page,
  service,
}) => {
  await open(page, service)
  await tile(page, '十章不辍').click()
  await button(page, '关闭').click()
  await expect(button(page, '关闭')).toBeHidden()
  const levels = page.getByRole('tab', { name: '等级奖励' })
  await levels.evaluate((tab) => tab.scrollIntoView({ block: 'center' }))
  const before = await levels.boundingBox()
  await levels.tap()
  await expect(tile(page, '渡口执笔')).toBeVisible()
  expect(await levels.boundingBox()).toEqual(before)
})
