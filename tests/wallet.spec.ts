import { openPackages } from './packages'
import { button, expect, signIn, test } from './scene'

test('balances, bank cards and coupons that failed to load are not shown as empty, and can be retried', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.setNextReply({ file: 'index.php', action: 'get_user_info', drop: true })
  await service.setNextReply({ file: 'chirp_wallet.php', action: 'balance', body: { code: 500 } })
  await service.setNextReply({ file: 'wallet.php', action: 'bank_cards', body: { code: 500 }, times: 2 })
  await service.setNextReply({ file: 'coupon.php', action: 'get_user_coupons', status: 502 })
  await page.goto('/#/pages/wallet/wallet')
  await expect(page.getByText('现金余额—')).toBeVisible()
  await button(page, '重试').click()
  await expect(page.getByText('860', { exact: true })).toBeVisible()
  const cards = page.getByRole('button', { name: '绑定银行卡 加载失败，点击重试' })
  await cards.click()
  await expect(button(page, '确认绑定')).toBeVisible()
  await page.goBack()
  await cards.click()
  await expect(page.getByText('中国工商银行 6222 **** **** 0187')).toBeVisible()
  await button(page, '加载失败，点击重试').click()
  await expect(page.getByText('中秋写作季')).toBeVisible()
})

test('a bank card is bound once all fields are filled in, and can then receive withdrawals', async ({
  page,
  service,
}) => {
  await signIn(page, service, '13900000000')
  await page.goto('/#/pages/wallet/wallet')
  await page.getByRole('button', { name: '绑定银行卡 立即绑定' }).click()
  const fill = async (number: string) => {
    await page.getByLabel('银行名称').fill('中国建设银行')
    await page.getByLabel('银行卡号').fill(number)
    await page.getByLabel('持卡人姓名').fill('青梧')
  }
  await fill('6217 0012 3456 7890 123')
  await button(page, '确认绑定').click()
  await expect(page.getByText('请填写完整信息')).toBeVisible()
  await button(page, '确定').click()
  expect(await service.requests('wallet.php', 'bind_bank_card')).toHaveLength(0)
  await page.getByLabel('预留手机号').fill('13900000000')
  // The user closes the sheet while the card is being bound. When it opens for another card, its fields are empty.
  await service.setNextReply({ file: 'wallet.php', action: 'bind_bank_card', held: true })
  await button(page, '确认绑定').click()
  await page.goBack()
  await expect(button(page, '确认绑定')).toBeHidden()
  await service.release()
  await expect(page.getByText('绑定成功')).toBeVisible()
  await button(page, '确定').click()
  await page.getByRole('button', { name: '绑定银行卡 中国建设银行 6217 **** **** 0123' }).click()
  await expect(page.getByLabel('银行卡号')).toHaveValue('')

  await fill('6217 0012 3456 7890 456')
  await page.getByLabel('预留手机号').fill('13900000000')
  await service.setNextReply({ file: 'wallet.php', action: 'bind_bank_card', lose: true })
  await button(page, '确认绑定').click()
  await expect(page.getByText('绑定成功')).toBeVisible()
  await button(page, '确定').click()
  await button(page, '立即提现').click()
  await expect(page.getByRole('button', { name: /中国建设银行.*青梧/ })).toBeVisible()
  await button(page, '没有银行卡？去绑定').click()
  await expect(page).toHaveURL(/wallet\/wallet$/)
})

test('the wallet opens the 啾币 packages, and a coupon from the wallet is selected for the order', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/wallet/wallet')
  await button(page, '立即充值').click()
  await expect(page.getByRole('tab', { name: '啾币充值' })).toHaveAttribute('aria-selected', 'true')

  await page.getByRole('navigation', { name: '主导航' }).filter({ visible: true }).getByText('我的').click()
  await page.getByRole('link', { name: '我的钱包' }).click()
  await page.getByRole('tab', { name: '已过期' }).click()
  await expect(page.getByText('渡口征文参与奖')).toBeVisible()
  await expect(button(page, '去使用')).toHaveCount(0)
  await page.getByRole('tab', { name: '未使用' }).click()
  await page
    .getByRole('article')
    .filter({ hasText: '会员续订礼' })
    .getByRole('button', { name: '去使用' })
    .click()
  await openPackages(page, '订阅会员')
  await page.getByText('点击即表示您已阅读并同意协议内容').click()
  await page.getByRole('button', { name: /^确认开通/ }).click()
  await expect(page.getByRole('radio', { name: '会员续订礼' })).toBeChecked()
})

test('a user who has scrolled to the coupons and opens the used ones is not taken to the top of the wallet', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const used = await service.get('coupons.5')
  for (let id = 20; id < 30; id++) await service.set(`coupons.${id}`, { ...used, id })
  await page.goto('/#/pages/wallet/wallet')
  await page.getByText('年度套餐专享').scrollIntoViewIfNeeded()
  const tab = page.getByRole('tab', { name: '已使用' })
  const before = await tab.boundingBox()
  await tab.tap()
  await expect(page.getByText('三十天日更奖励')).toBeVisible()
  expect(await tab.boundingBox()).toEqual(before)
})
