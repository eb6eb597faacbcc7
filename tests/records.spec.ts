import type { Page } from '@playwright/test'
import { logIn } from './log-in'
import { button, expireLogin, expect, signIn, test } from './scene'

const currentPageNumber = (page: Page) => page.locator('[aria-current=page]').filter({ visible: true })

test('the highlighted page number always belongs to the credit records on the screen', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/word-package-details/word-package-details')
  const first = page.getByRole('article').first()
  await expect(first).toContainText('操作后余额：186500')
  await expect(button(page, '上一页')).toBeDisabled()

  await service.setNextReply({ file: 'wallet.php', action: 'word_logs', drop: true })
  await button(page, '7').click()
  await expect(page.getByText('加载失败')).toBeVisible()
  await expect(currentPageNumber(page)).toHaveText('1')
  await expect(first).toContainText('操作后余额：186500')

  // If the user taps several page numbers, the last one counts, even if the reply for another one arrives later.
  await service.setNextReply({ file: 'wallet.php', action: 'word_logs', held: true })
  const late = page.waitForResponse((reply) => reply.url().includes('page=3'))
  await button(page, '3').click()
  await expect.poll(() => service.requests('wallet.php', 'word_logs')).toHaveLength(3)
  await button(page, '20').click()
  await expect(currentPageNumber(page)).toHaveText('20')
  await expect(page.getByText('更多历史记录已无法溯源')).toBeVisible()
  await expect(page.getByRole('article')).toHaveCount(4)
  await service.release()
  await late
  await expect(currentPageNumber(page)).toHaveText('20')
  await expect(page.getByRole('article')).toHaveCount(4)
})

test('withdrawals and purchases that failed to load can be retried; an empty list offers a first withdrawal or purchase', async ({
  page,
  service,
}) => {
  await signIn(page, service, '13900000000')
  for (const [name, action, empty, offer, place] of [
    ['withdraw-records', 'withdrawals', '暂无提现记录', '立即提现', /withdraw\/withdraw$/],
    ['purchase-records', 'purchase_records', '暂无购买记录', '立即购买', /vip\/vip$/],
  ] as const) {
    await service.setNextReply({ file: 'wallet.php', action, body: { code: 500, msg: '系统繁忙' } })
    await page.goto('about:blank')
    await page.goto(`/#/pages/${name}/${name}`)
    await button(page, '加载失败，点击重试').click()
    await expect(page.getByText(empty)).toBeVisible()
    await button(page, offer).click()
    await expect(page).toHaveURL(place)
  }
})

test('after their first withdrawal the user finds it in the list that was empty before', async ({
  page,
  service,
}) => {
  await signIn(page, service, '13900000000')
  await page.goto('/#/pages/withdraw-records/withdraw-records')
  await button(page, '立即提现').click()
  await expect(button(page, '确认提现')).toBeVisible()
  await service.set('withdrawals.90', { id: 90, user_id: 2, amount: '150.00', status_text: '审核中' })
  await page.goBack()
  await expect(page.getByText('-¥150.00')).toBeVisible()
})

test('the 啾币 records can be filtered by type, and a page that failed to load can be retried', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/chirp-wallet-details/chirp-wallet-details')
  const entries = page.getByRole('article')
  await expect(entries).toHaveCount(15)
  await expect(entries.nth(1)).toContainText('原金额 100 · 平台抽成 15（15%）')
  await service.setNextReply({ file: 'chirp_wallet.php', body: { code: 500 } })
  await button(page, '加载更多').click()
  await expect(page.getByText('暂时无法获取啾币明细')).toBeVisible()
  await expect(entries).toHaveCount(15)
  await button(page, '重试').click()
  await expect(entries).toHaveCount(30)

  await service.setNextReply({ file: 'chirp_wallet.php', body: { code: 500, msg: '账本维护中' } })
  await button(page, '全部 ▾').click()
  await button(page, '冻结').click()
  await expect(page.getByText('账本维护中')).toBeVisible()
  await expect(entries).toHaveCount(0)
  await expect(page.getByText('可用 860')).toBeVisible()
  await button(page, '重试').click()
  await expect(entries).toHaveCount(7)
  await expect(entries.first()).toContainText('冻结变动 +60')
})

test('purchases and bank cards that failed to load because the login had expired are loaded after the next login', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  for (const [path, row] of [
    ['purchase-records/purchase-records', page.getByRole('article')],
    ['withdraw/withdraw', page.getByText('中国工商银行')],
  ] as const) {
    await page.goto(`/#/pages/${path}`)
    await expect(row.first()).toBeVisible()
    await expireLogin(page, service)
    await page.reload()
    await logIn(page)
    await expect(row.first()).toBeVisible()
    await expect(page.getByText('加载失败')).toHaveCount(0)
  }
})
