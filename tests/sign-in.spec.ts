import type { Page } from '@playwright/test'
import { button, expect, signIn, test, type Service } from './scene'
import { setAppVisible } from './show-app'

const file = 'index.php'
const signInButton = (page: Page) => button(page, /^立即签到/)
const retry = (page: Page) => button(page, '加载失败，点击重试')

async function open(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/sign-in/sign-in')
}

test('the seventh sign-in in a row brings VIP days and begins a new week', async ({ page, service }) => {
  await service.set('signIns.1.streak', 6)
  await open(page, service)
  await expect(page.getByText('再签1天获得3天VIP奖励')).toBeVisible()
  await expect(page.getByRole('img', { name: '已签' })).toHaveCount(6)
  await signInButton(page).dblclick()
  const box = page.getByRole('dialog', { name: '签到成功' })
  await expect(box).toContainText('获得 +100 字数')
  await expect(box).toContainText('🎉 额外获得 3 天VIP！')
  await button(page, '知道了').click()
  await expect(page.getByText('恭喜！已获得7天奖励，继续加油！')).toBeVisible()
  await expect(page.getByText('今日已签到')).toBeVisible()
  await expect(page.getByRole('img', { name: '已签' })).toHaveCount(0)
  await expect(page.locator('[aria-current=date]')).toContainText('已签')
  expect(await service.requests(file, 'do_sign_in')).toHaveLength(1)
})

test('if the reply to the daily check-in (签到) does not say how many days in a row the user has checked in, the app adds one day itself', async ({
  page,
  service,
}) => {
  await service.set('signIns.1.streak', 3)
  await open(page, service)
  await service.setNextReply({ file, action: 'do_sign_in', lose: true, status: 200, body: { code: 200 } })
  await signInButton(page).click()
  await expect(page.getByText('已连续签到 4 天')).toBeVisible()
})

test('a double tap claims the reward of a daily task only once, and for the task 分享文章 the user types the id of an article and gets a link to share', async ({
  page,
  service,
}) => {
  const words = await service.get('users.1.word_count')
  await open(page, service)
  await page.getByRole('tab', { name: '每日任务' }).click()
  await button(page, '领取').dblclick()
  await expect(page.getByText('领取成功！获得 +200 字数')).toBeVisible()
  await expect(page.getByRole('img', { name: '已领取' })).toHaveCount(2)
  expect(await service.get('users.1.word_count')).toBe(words + 200)
  await expect
    .poll(() => page.evaluate(() => Number(JSON.parse(localStorage.user).word_count)))
    .toBe(words + 200)

  const share = { file, action: 'share_article' }
  const make = button(page, '生成分享链接')
  await button(page, '去分享').click()
  for (const [typed, reply, message] of [
    ['0', undefined, '请输入有效的文章ID'],
    ['999', undefined, '文章不存在'],
    ['3', { code: 200, data: {} }, '生成失败'],
  ] as const) {
    if (reply) await service.setNextReply({ ...share, body: reply })
    await page.getByPlaceholder('文章ID').fill(typed)
    await make.click()
    await expect(page.getByText(message)).toBeVisible()
    await button(page, '我知道了').click()
  }
  expect(await service.requests(file, 'share_article')).toHaveLength(2)
  await service.setNextReply({ ...share, body: { share_url: 'articles/3' } })
  await make.click()
  await expect(page.getByText(`${service.origin}/articles/3`)).toBeVisible()
})

test('a daily check-in (签到) or a task reward whose reply was lost still counts, and a refusal shows its reason', async ({
  page,
  service,
}) => {
  await open(page, service)
  const sign = { file, action: 'do_sign_in' }
  const refusal = { code: 400, msg: '签到暂停，请明天再来' }
  for (const status of [200, 400]) {
    await service.setNextReply({ ...sign, status, body: { ...refusal, msg: `${refusal.msg}${status}` } })
    await signInButton(page).click()
    await expect(page.getByText(`${refusal.msg}${status}`)).toBeVisible()
  }
  await service.setNextReply({ ...sign, drop: true })
  await signInButton(page).click()
  await expect(page.getByText('签到失败，请稍后重试')).toBeVisible()

  // The reply to the sign-in is lost and the status cannot be loaded, so the result stays unknown until the user
  // retries.
  await service.setNextReply({ ...sign, lose: true })
  await service.setNextReply({ file, action: 'get_sign_in_status', drop: true })
  await signInButton(page).click()
  await expect(page.getByText('暂时无法确认结果')).toBeVisible()
  await retry(page).click()
  await expect(page.getByText('今日已签到')).toBeVisible()

  await page.getByRole('tab', { name: '每日任务' }).click()
  await service.setNextReply({ file, action: 'claim_task_reward', lose: true, status: 502, body: '<html>' })
  await button(page, '领取').click()
  await expect(page.getByText('领取成功！获得 +200 字数')).toBeVisible()
})

test('a streak, calendar or task list that failed to load is not shown as empty and can be retried', async ({
  page,
  service,
}) => {
  // On the first day of a month, the calendar would be empty.
  await page.clock.install({ time: new Date('2026-03-10T09:00:00+08:00') })
  await service.set('signIns.1.earlier', ['2026-03-02'])
  for (const action of ['get_sign_in_status', 'get_month_sign_in_records', 'get_daily_tasks'])
    await service.setNextReply({ file, action, body: { code: 500, msg: '服务繁忙' } })
  await open(page, service)
  await expect(retry(page)).toHaveCount(3)
  await expect(page.getByText('已连续签到—天')).toBeVisible()
  await expect(signInButton(page)).toHaveCount(0)
  await retry(page).first().click()
  await expect(signInButton(page)).toBeVisible()
  await retry(page).click()
  await expect(page.getByText('已签').first()).toBeVisible()
  await page.getByRole('tab', { name: '每日任务' }).click()
  await retry(page).click()
  await expect(page.getByText('1200/5000字')).toBeVisible()
})

test('the calendar ignores the days of another month if they arrive late, and shows the new date if the app stays open overnight', async ({
  page,
  service,
}) => {
  await page.clock.install({ time: new Date('2026-03-10T09:00:00+08:00') })
  await service.set('signIns.1', { streak: 0, last: '', earlier: ['2026-01-31', '2026-02-14', '2026-03-02'] })
  await open(page, service)
  await expect(page.getByRole('listitem').filter({ hasText: '2已签' })).toHaveCount(1)
  await service.setNextReply({ file, action: 'get_month_sign_in_records', held: true })
  const february = page.waitForResponse(/month=2/)
  await button(page, '上个月').click()
  await expect.poll(() => service.requests(file, 'get_month_sign_in_records')).toHaveLength(2)
  await button(page, '上个月').click()
  await expect(page.getByText('2026年1月')).toBeVisible()
  await expect(page.getByRole('listitem').filter({ hasText: '31已签' })).toHaveCount(1)
  await service.release()
  await february
  await expect(page.getByText('已签', { exact: true })).toHaveText(['已签'])
  await button(page, '上个月').click()
  await expect(page.getByText('2025年12月')).toBeVisible()
  await page.getByRole('tab', { name: '每日任务' }).click()
  await expect(page.getByText('1200/5000字')).toBeVisible()
  await page.getByRole('tab', { name: '每日签到' }).click()
  await expect(page.getByText('2025年12月')).toBeVisible()

  // The app stays open overnight.
  const asked = () => service.requests(file, 'get_sign_in_status')
  expect(await asked()).toHaveLength(1)
  await setAppVisible(page, false)
  await page.clock.setSystemTime(new Date('2026-03-11T09:00:00+08:00'))
  await setAppVisible(page, true)
  await expect(page.getByText('2026年3月')).toBeVisible()
  await expect(page.locator('[aria-current=date]')).toHaveText('11')
  await expect.poll(asked).toHaveLength(2)
})
