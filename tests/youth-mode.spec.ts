import type { Page } from '@playwright/test'
import { button, expireLogin, expect, signIn, test, type Service } from './scene'
import { setAppVisible } from './show-app'
import { slide } from './slide'

test.use({ offersYouthMode: true })

const field = (page: Page, placeholder: string) => page.getByPlaceholder(placeholder, { exact: true })
const tabs = (page: Page) => page.getByRole('navigation', { name: '主导航' }).filter({ visible: true })
const at = (time: string) => new Date(`2025-12-23T${time}+08:00`)

async function turnOn(page: Page, password = '123456') {
  await button(page, '开启未成年人模式').click()
  await field(page, '请输入密码').fill(password)
  await field(page, '请再次输入密码').fill(password)
  await button(page, '确认开启').click()
}

/** Opens the profile page of a user whose account is in youth mode. */
async function startAsMinor(page: Page, service: Service, { time = '10:00:00', limit = 60 } = {}) {
  await signIn(page, service)
  await page.clock.install({ time: at(time) })
  await service.set('youthModes.1.on', true)
  await service.set('youthModes.1.password', '123456')
  await service.set('youthModes.1.daily_limit', limit)
  await page.goto('/#/pages/profile/profile')
  await expect(page.getByText('未成年人模式已开启')).toBeVisible()
}

async function enterPanel(page: Page, password = '123456') {
  await field(page, '请输入密码').fill(password)
  await button(page, '验证并进入').click()
}

test('the first start offers youth mode, and guests have to log in for it', async ({ page }) => {
  await page.goto('/')
  await button(page, '登录后开启').click()
  await expect(page.getByText('欢迎回来')).toBeVisible()
  await expect(button(page, '登录后开启')).toBeHidden()
})

test('in youth mode, users can open nothing but articles until a guardian turns it off', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.clock.install({ time: at('10:00:00') })
  await page.goto('/')
  await turnOn(page, '12345')
  await expect(page.getByText('密码至少 6 位')).toBeVisible()
  expect(await service.requests('minor_mode.php', 'enable')).toHaveLength(0)
  await button(page, '返回').click()
  await turnOn(page)

  const articles = /discover\/discover\?tab=article$/
  await expect(page.getByText('未成年人模式已开启')).toBeVisible()
  await expect(page).toHaveURL(articles)
  await expect(tabs(page)).toHaveText(/^\s*发现\s*我的\s*$/)
  for (const elsewhere of [
    'novels/novels',
    'novel-detail/novel-detail?id=1',
    'discover/discover?tab=world',
  ]) {
    const before = page.locator('[data-before]')
    await page.locator('[data-page]').evaluateAll((all) => all.forEach((one) => (one.dataset.before = '')))
    await page.evaluate((path) => (location.hash = `#/pages/${path}`), elsewhere)
    await expect(before).toHaveCount(0)
    await expect(page).toHaveURL(articles)
    await expect(tabs(page)).toHaveText(/^\s*发现\s*我的\s*$/)
  }
  await page.goto('/')
  await expect(page).toHaveURL(articles)

  await tabs(page).getByText('我的').click()
  await button(page, '退出未成年人模式').click()
  await expect(button(page, '确认退出')).toBeDisabled()
  await field(page, '请输入密码').fill('654321')
  await button(page, '确认退出').click()
  await expect(page.getByText('密码错误，还可尝试 4 次')).toBeVisible()
  await field(page, '请输入密码').fill('123456')
  await button(page, '确认退出').click()
  await expect(page).toHaveURL(/index\/index$/)
  await expect(tabs(page).getByRole('button')).toHaveCount(5)
  await expect(page.getByRole('dialog')).toBeHidden()
})

test('youth mode that was turned on on another device also applies here after a guardian has tried to turn it on, with the password from there', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.clock.install({ time: at('10:00:00') })
  await page.goto('/')
  await expect(button(page, '开启未成年人模式')).toBeVisible()
  await service.set('youthModes.1.on', true)
  await service.set('youthModes.1.password', '123456')
  await turnOn(page, '654321')
  await expect(page.getByText('未成年人模式之前已开启，密码不变')).toBeVisible()
  await expect(page).toHaveURL(/discover\/discover\?tab=article$/)
  await expect(field(page, '请输入密码')).toBeHidden()
})

test('the app is blocked exactly during the rest hours', async ({ page, service }) => {
  await startAsMinor(page, service, { time: '21:58:50' })
  const night = page.getByText('现在是休息时段', { exact: true })
  await page.clock.pauseAt(at('21:59:50'))
  await expect(night).toBeHidden()
  await page.clock.runFor(10_000)
  await expect(night).toBeVisible()
  await expect(page.getByText('现在是休息时段（22:00 至次日 06:00），请明天再来')).toBeVisible()
  await page.clock.pauseAt(new Date(at('05:59:50').getTime() + 86_400_000))
  await expect(night).toBeVisible()
  await page.clock.runFor(10_000)
  await expect(night).toBeHidden()
})

test('the daily limit only counts time when the app is visible, and a guardian can add time', async ({
  page,
  service,
}) => {
  await startAsMinor(page, service)
  await button(page, '监护人设置').click()
  await enterPanel(page, '1234567')
  await expect(page.getByText('密码错误，还可尝试 4 次')).toBeVisible()
  await enterPanel(page)
  await expect(page.getByText('密码输入错误')).toBeVisible()
  await page.getByText('30 分钟', { exact: true }).click()
  await button(page, '保存设置').click()
  await expect(page.getByText('设置已保存').first()).toBeVisible()
  await page.reload()
  await expect(page.getByText('每日上限 30 分钟')).toBeVisible()

  const usedUp = page.getByText('今日时长已用完', { exact: true })
  await page.clock.runFor('20:00')
  await expect(page.getByText('已使用 20 分钟')).toBeVisible()
  await setAppVisible(page, false)
  await page.clock.runFor('40:00')
  await setAppVisible(page, true)
  await expect(page.getByText('已使用 20 分钟')).toBeVisible()
  await page.clock.runFor('09:30')
  await expect(usedUp).toBeHidden()
  await page.clock.runFor('00:30')
  await expect(usedUp).toBeVisible()

  await button(page, '监护人解锁').click()
  await enterPanel(page)
  await button(page, '追加').click()
  await expect(page.getByText('已追加 15 分钟').first()).toBeVisible()
  await button(page, '关闭').click()
  await expect(page.getByText('剩余 15 分钟')).toBeVisible()
  await expect(usedUp).toBeHidden()
})

test('a new guardian password is valid at once, even if its form was closed before the reply', async ({
  page,
  service,
}) => {
  await startAsMinor(page, service)
  await button(page, '监护人设置').click()
  await enterPanel(page)
  const change = { file: 'minor_mode.php', action: 'change_password' }
  async function changePassword(from: string, to: string) {
    await button(page, '修改').click()
    await field(page, '请输入原密码').fill(from)
    await field(page, '请输入新密码').fill(to)
    await button(page, '收起').click()
    await button(page, '修改').click()
    await field(page, '请再次输入新密码').fill(to)
    await service.setNextReply({ ...change, held: true })
    await button(page, '确认修改密码').click()
  }
  await changePassword('123456', '654321')
  await button(page, '收起').click()
  await service.release()
  await button(page, '保存设置').click()
  await expect(page.getByText('设置已保存')).toBeVisible()

  await changePassword('654321', '123123')
  await button(page, '关闭').click()
  await service.release()
  await expect(page.getByText('密码已更新')).toBeVisible()
})

test('the form for a forgotten guardian password keeps its texts if the user returns to the password check in between', async ({
  page,
  service,
}) => {
  await startAsMinor(page, service)
  await service.set('youthModes.1.guardian_phone', '13900000001')
  await page.reload()
  await button(page, '监护人设置').click()
  await button(page, '忘记密码？').click()
  await button(page, '获取验证码').click()
  await field(page, '请输入验证码').fill('123456')
  await field(page, '请输入新密码').fill('654321')
  await button(page, '返回输入密码').click()
  await button(page, '忘记密码？').click()
  await expect(page.getByRole('button', { name: /^\d+s$/ })).toBeVisible()
  await field(page, '请再次输入新密码').fill('654321')

  const late = '验证码已超时，请重新获取'
  const refusal = { status: 400, body: { code: 400, msg: late } }
  await service.setNextReply({ file: 'minor_mode.php', action: 'reset_password', ...refusal })
  await button(page, '确认重置').click()
  await expect(page.getByText(late)).toBeVisible()
  await button(page, '确认重置').click()
  await expect(page.getByText('密码已重置')).toBeVisible()
})

test('during the rest hours, a user who contacts the customer service can read only the support article, for ten minutes', async ({
  page,
  service,
}) => {
  await startAsMinor(page, service, { time: '23:00:00' })
  const night = page.getByText('现在是休息时段', { exact: true })
  await button(page, '监护人解锁').click()
  await button(page, '忘记密码？').click()
  await button(page, '联系客服').click()
  await expect(page).toHaveURL(/article-detail\?id=4$/)
  await expect(night).toBeHidden()
  await page.evaluate(() => (location.hash = '#/pages/article-detail/article-detail?id=5'))
  await expect(night).toBeVisible()
  await page.evaluate(() => (location.hash = '#/pages/article-detail/article-detail?id=4'))
  await expect(night).toBeHidden()
  await page.clock.runFor('10:00')
  await expect(night).toBeVisible()
})

test('the app stays blocked when the login expires, until a guardian logs in and unlocks it', async ({
  page,
  service,
}) => {
  await startAsMinor(page, service, { time: '23:00:00' })
  await expireLogin(page, service)
  await button(page, '监护人解锁').click()
  await enterPanel(page)
  await expect(page.getByText('请先登录，再输入监护人密码')).toBeVisible()
  await page.evaluate(() => ['token', 'user'].forEach((key) => localStorage.removeItem(key)))
  await page.reload()
  await button(page, '监护人解锁').click()
  await page.getByRole('dialog').getByRole('button', { name: '去登录' }).click()

  await page.getByPlaceholder('请输入用户名或手机号').fill('13800000000')
  await field(page, '请输入密码').fill('quillmere')
  await slide(page, 1)
  await page.getByRole('checkbox').check()
  await button(page, '登录').click()
  await expect(page).toHaveURL(/discover\/discover\?tab=article$/)
  await button(page, '监护人解锁').click()
  await enterPanel(page)
  await button(page, '解除').click()
  await expect(page.getByText('已解除当前宵禁限制').first()).toBeVisible()
  await button(page, '关闭').click()
  await expect(page.getByText('现在是休息时段', { exact: true })).toBeHidden()
})
