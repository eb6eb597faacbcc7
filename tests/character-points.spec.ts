import type { Page } from '@playwright/test'
import { button, expireLogin, expect, signIn, test, type Service } from './scene'

const sheet = (page: Page, name: string) => page.getByRole('dialog', { name })

async function open(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/character-detail/character-detail?id=1')
}

test('only the first like of a character earns points, and they appear in the log', async ({
  page,
  service,
}) => {
  await open(page, service)
  const ring = page.locator('.ring-of-points')
  await expect(ring).toContainText('64')
  await button(page, '点赞').tap()
  await expect(ring).toContainText('66')
  await expect(ring).toContainText('+2 今日')
  await button(page, '点赞').tap()
  await expect(button(page, '点赞')).toHaveAttribute('aria-pressed', 'false')
  await button(page, '点赞').tap()
  await expect(button(page, '点赞')).toHaveAttribute('aria-pressed', 'true')
  await expect(ring).toContainText('+2 今日')

  await service.setNextReply({ file: 'character_creator.php', action: 'get_gugu_logs', status: 500 })
  await button(page, '咕咕值变化记录').tap()
  const log = sheet(page, '咕咕值变化记录')
  await log.getByText('加载失败，点击重试').tap()
  const entries = log.getByRole('article')
  await expect(entries.first()).toContainText('首次点赞')
  await expect(entries.first()).toContainText('+2')
  await entries.last().scrollIntoViewIfNeeded()
  await expect(entries).toHaveCount(30)
  await page.goBack()
  await expect(log).toBeHidden()

  await button(page, '提升咕咕值').tap()
  await expect(sheet(page, '提升咕咕值').locator('.lit')).toHaveText('赞')
  await expect(sheet(page, '提升咕咕值')).toContainText('今日已得 2 / 上限 30')
})

test('the list of adventures shows the category that was tapped last, and a locked adventure says how many points are missing', async ({
  page,
  service,
}) => {
  await open(page, service)
  await page.getByRole('tab', { name: '咕咕奇遇' }).tap()
  const plays = page.locator('.play')
  await expect(plays).toHaveCount(12)
  await expect(page.getByText('再收集 16 点，即可解锁「迷路的邮差」')).toBeVisible()

  await service.setNextReply({ file: 'gugu_play.php', action: 'list', held: true })
  const late = page.waitForResponse(/list.*%E6%B5%B7%E6%8A%A5/)
  await page.getByRole('radio', { name: '海报封面' }).tap()
  await expect.poll(() => service.requests('gugu_play.php', 'list')).toHaveLength(2)
  await page.getByRole('radio', { name: '生活场景' }).tap()
  await expect(plays.first()).toContainText('雨夜访客')
  await service.release()
  await late
  await expect(plays.locator('.tag').first()).toHaveText('生活场景')

  await plays.filter({ hasText: '未解锁' }).first().tap()
  await expect(page.getByText('距离解锁还差 16 点咕咕值')).toBeVisible()
  await page.goBack()

  await service.setNextReply({ file: 'gugu_play.php', action: 'list', drop: true })
  await page.getByRole('radio', { name: '全部' }).tap()
  await expect(page.getByText('暂无玩法')).toBeHidden()
  await page.getByText('加载失败，点击重试').tap()
  await page.getByRole('navigation', { name: '分页' }).getByRole('button', { name: '3' }).tap()
  await expect(plays).toHaveCount(6)
})

test('a search for adventures stays active when the user chooses a category or opens another tab', async ({
  page,
  service,
}) => {
  await open(page, service)
  const tab = (name: string) => page.getByRole('tab', { name })
  const field = page.getByPlaceholder('搜索玩法')
  await tab('咕咕奇遇').tap()
  await button(page, '搜索').tap()
  await field.fill('雨夜')
  const found = page.waitForRequest(/list.*keyword=%E9%9B%A8%E5%A4%9C/)
  await page.getByRole('radio', { name: '生活场景' }).tap()
  await found
  await tab('资料档案').tap()
  await tab('咕咕奇遇').tap()
  await expect(field).toHaveValue('雨夜')
})

test('if a tap on 点赞 (like) opens the login page because the login has expired, the user can go back to the character without logging in', async ({
  page,
  service,
}) => {
  await open(page, service)
  await page.getByRole('tab', { name: '咕咕奇遇' }).tap()
  await expect(page.locator('.play')).toHaveCount(12)
  await expireLogin(page, service)
  await button(page, '点赞').tap()
  await expect(page).toHaveURL(/login\/login/)
  const looked = page.waitForResponse(/get_character_detail/)
  await page.goBack()
  await looked
  await page.getByRole('tab', { name: '动态说说' }).tap()
  await expect(page.getByRole('article')).toHaveCount(10)
  await expect(page).toHaveURL(/character-detail/)
})

test('a guest has to log in to see the adventures', async ({ page }) => {
  await page.goto('/#/pages/character-detail/character-detail?id=1')
  await page.getByRole('tab', { name: '咕咕奇遇' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '取消' }).tap()
  await expect(page.getByRole('tab', { name: '资料档案' })).toHaveAttribute('aria-selected', 'true')
})
