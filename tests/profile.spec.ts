import type { Page } from '@playwright/test'
import { expect, signIn, test, type Service } from './scene'

test.use({ permissions: ['clipboard-read', 'clipboard-write'] })

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/** The tab of the own page also tells the number of unread messages. */
const tab = (page: Page, name: string) =>
  page.getByRole('navigation', { name: '主导航' }).filter({ visible: true }).getByText(name)

async function openProfile(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/profile/profile')
  await expect(page.getByRole('heading', { name: '沈听澜' })).toBeVisible()
}

test('signed out, the own page is the login page at every visit', async ({ page, service }) => {
  await openProfile(page, service)
  await tab(page, '首页').click()
  await page.evaluate(() => localStorage.removeItem('token'))
  await tab(page, '我的').click()
  await expect(page.getByText('请先登录')).toBeVisible()
  await expect(page).toHaveURL(/login\/login$/)
  await button(page, '返回').click()
  await expect(page).toHaveURL(/index\/index$/)
})

test('the menu leads to tabs, pages and the community, and offers youth mode', async ({ page, service }) => {
  await openProfile(page, service)
  await button(page, '未成年人模式').click()
  await button(page, '开启未成年人模式').waitFor()
  for (const [name, address] of [
    ['会员中心', /#\/pages\/vip\/vip$/],
    ['全民编辑', /webview\?community=%2Fwriting%2Fmanuscripts%3Fmine%3Dposts&requireAuth=1$/],
  ] as const) {
    await page.goto('about:blank')
    await page.goto('/#/pages/profile/profile')
    await page.getByRole('link', { name, exact: true }).click()
    await expect(page).toHaveURL(address)
  }
})

test('a card whose numbers do not come says so, and keeps those it has', async ({ page, service }) => {
  await service.next({ file: 'index.php', action: 'get_user_stats', drop: true })
  await openProfile(page, service)
  const works = page.locator('dl div').filter({ hasText: '创作作品' })
  await expect(page.getByText('位用户已加入群聊')).toBeVisible()
  await expect(works).toHaveText('创作作品—')
  await tab(page, '首页').click()
  await tab(page, '我的').click()
  await expect(works).toHaveText('创作作品25')
  await service.next({ file: 'index.php', action: 'get_user_stats', status: 500 })
  await service.set('users.1.balance', '12.50')
  await tab(page, '首页').click()
  await tab(page, '我的').click()
  await expect(page.getByText('¥12.50')).toBeVisible()
  await expect(works).toHaveText('创作作品25')
})

test('a report goes to the customer service with its text on the clipboard', async ({ page, service }) => {
  await openProfile(page, service)
  await button(page, '举报投诉').click()
  await button(page, '提交举报').click()
  await expect(page.getByText('请选择举报类型').last()).toBeVisible()
  await button(page, '我知道了').click()
  await button(page, '请选择举报类型').click()
  await button(page, '侵权抄袭').click()
  await page.getByLabel('举报内容').fill('有人把《长夜渡》换了名字又发了一遍')
  await button(page, '提交举报').click()
  await expect(page.getByText('举报由客服受理，是否复制内容并联系客服？')).toBeVisible()
  await button(page, '确定').click()
  await expect(page).toHaveURL(/article-detail\?id=4$/)
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(
    '举报类型：侵权抄袭\n举报内容：有人把《长夜渡》换了名字又发了一遍',
  )
  await page.goBack()
  await expect(page.getByLabel('举报内容')).toHaveValue(/长夜渡/)
  await button(page, '取消').click()
  await button(page, '举报投诉').click()
  await expect(page.getByLabel('举报内容')).toHaveValue('')
})
