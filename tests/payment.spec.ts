import type { Page } from '@playwright/test'
import { logIn } from './log-in'
import { openPackages } from './packages'
import {
  expireLogin,
  expect,
  errorAfterSuccess,
  numeric,
  signIn,
  test,
  type Service,
  type User,
} from './scene'

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true })
const sheet = (page: Page) => page.getByRole('dialog', { name: '确认订单' })
const pay = (page: Page, name = '立即支付') => sheet(page).getByRole('button', { name, exact: true }).click()
const closeNotice = (page: Page) => button(page, '我知道了').click()

async function openWelfare(page: Page, service: Service, user?: User) {
  await signIn(page, service, user)
  await page.goto('/#/pages/vip/vip')
  await expect(page.getByText('已选：创作月卡')).toBeVisible()
}

async function openSheet(page: Page, tab?: string) {
  if (tab) await openPackages(page, tab)
  await page.getByText('点击即表示您已阅读并同意协议内容').click()
  await button(page, /^确认(开通|充值) - ¥/).click()
  await expect(sheet(page)).toBeVisible()
}

test('a membership costs what its card says, with and without a coupon, and is charged once', async ({
  page,
  service,
}) => {
  await openWelfare(page, service)
  const card = page.getByRole('radio', { name: /创作月卡/ })
  await expect(card).toContainText('¥24.00¥30')
  await button(page, '确认开通 - ¥30').click()
  await expect(page.getByText('请先阅读并同意《会员服务协议》')).toBeVisible()
  await closeNotice(page)

  await openSheet(page)
  await expect(sheet(page)).toContainText('实付 ¥24.00')
  await page.getByRole('radio', { name: '不使用优惠券' }).click()
  await expect(sheet(page)).toContainText('实付 ¥30.00')
  await page.getByRole('radio', { name: /中秋写作季/ }).click()

  await pay(page)
  await page.getByText('用户中途取消').click()
  await expect(page.getByText('已取消支付')).toBeVisible()
  await pay(page)
  await page.getByText('支付成功（9000）').click()
  await expect(page.getByText('支付成功', { exact: true })).toBeVisible()
  await expect(sheet(page)).toBeHidden()
  await expect(page.getByText('386,500')).toBeVisible()
  await expect(card).not.toContainText('¥24.00')
  expect(await service.get('coupons.1.status')).toBe('used')
})

test('coupons for one package that arrive late do not change the choice for another package', async ({
  page,
  service,
}) => {
  await openWelfare(page, service)
  await expect(page.getByRole('radio', { name: /创作月卡/ })).toContainText('¥24.00')
  const late = page.waitForResponse(/get_available_coupons.*amount=30/)
  await service.setNextReply({ file: 'coupon.php', action: 'get_available_coupons', held: true })
  await openSheet(page)
  await page.goBack()
  await page.getByRole('radio', { name: /创作季卡/ }).click()
  await button(page, /^确认开通 - ¥/).click()
  await page.getByRole('radio', { name: '不使用优惠券' }).click()
  await service.release()
  await late
  await pay(page)
  await expect(page.getByText('用户中途取消')).toBeVisible()
  const [{ body }] = await service.requests('payment.php', 'create_payment')
  expect(body).toMatchObject({ package_id: numeric(2), coupon_id: 0 })
})

test('the user cannot pay again while Alipay is still processing the payment', async ({ page, service }) => {
  await openWelfare(page, service)
  await openSheet(page, '增购字包')
  await pay(page)
  await page.getByText('正在处理中').click()
  await expect(page.getByText('支付宝正在确认支付结果')).toBeVisible()
  await expect(button(page, '确认到账中…')).toBeDisabled()
  const [{ order_no }] = Object.values(await service.get('orders')) as { order_no: string }[]
  await service.pay(order_no)
  await expect(page.getByText('支付成功')).toBeVisible()
  await closeNotice(page)
  await expect(page.getByText('236,500')).toBeVisible()
  expect(await service.requests('payment.php', 'create_payment')).toHaveLength(1)
})

test('a user who cancels the payment in Alipay can still pay the same 啾币 order, and receives the 啾币 once', async ({
  page,
  service,
}) => {
  await openWelfare(page, service)
  await openSheet(page, '啾币充值')
  await pay(page)
  await page.getByText('用户中途取消').click()
  await expect(page.getByText('已取消支付，可继续使用当前订单')).toBeVisible()
  await pay(page, '重新打开支付宝')
  await page.getByText('支付成功（9000）').click()
  await expect(page.getByText('已到账 60 啾币')).toBeVisible()
  await closeNotice(page)
  await expect(sheet(page)).toBeHidden()
  await expect(page.getByText('等待支付确认')).toBeHidden()
  expect(await service.get('chirpBalances.1.available')).toBe(920)
  expect(await service.requests('payment.php', 'chirp_create')).toHaveLength(1)
})

test('if the user closes the payment sheet while the order is still being created, only this user can look the order up after a restart', async ({
  page,
  context,
  service,
}) => {
  await openWelfare(page, service)
  await openSheet(page, '啾币充值')
  // Hold the reply. Otherwise Alipay would open, and the back button would close Alipay instead of the sheet.
  await service.setNextReply({ file: 'payment.php', action: 'chirp_create', held: true })
  await pay(page)
  await expect.poll(() => service.requests('payment.php', 'chirp_create')).toHaveLength(1)
  await page.evaluate(() => history.back())
  await expect(sheet(page)).toBeHidden()
  await service.release()
  await expect(page.getByText('等待支付确认')).toBeVisible()
  await page.close()

  const restart = async (user: User) => {
    const page = await context.newPage()
    await openWelfare(page, service, user)
    await page.getByRole('tab', { name: '啾币充值' }).click()
    await expect(page.getByText('已选：60 啾币')).toBeVisible()
    return page
  }
  await expect(button(await restart('13900000000'), '查询到账')).toBeHidden()
  const own = await restart('13800000000')
  await expect(own.getByText('等待支付确认')).toBeVisible()
  await button(own, '查询到账').click()
  await expect(own.getByText('还没有到账，请稍后再查询')).toBeVisible()
  await service.pay(Object.keys(await service.get('orders'))[0])
  await button(own, '查询到账').click()
  await expect(own.getByText('已到账 60 啾币')).toBeVisible()
  await closeNotice(own)
  await expect(button(own, '查询到账')).toBeHidden()
})

test('if the login expires before the payment, the user can log in and pay the same order', async ({
  page,
  service,
}) => {
  await openWelfare(page, service)
  await openSheet(page, '啾币充值')
  await pay(page)
  await page.getByText('用户中途取消').click()
  // The app regularly loads the number of unread messages. Hold these replies, so that the payment is the first
  // request to find that the login has expired.
  await service.setNextReply({ file: 'index.php', action: 'get_unread_count', held: true, times: 99 })
  await expireLogin(page, service)
  await pay(page, '重新打开支付宝')
  await expect(page.getByText('登录已过期，请重新登录')).toBeVisible()
  await service.release()
  await logIn(page)
  await pay(page, '重新打开支付宝')
  await page.getByText('支付成功（9000）').click()
  await expect(page.getByText('已到账 60 啾币')).toBeVisible()
  expect(Object.keys(await service.get('orders'))).toHaveLength(1)
})

test('packages and coupons that failed to load can be retried, and the price changes if a coupon is no longer valid', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file: 'vip.php', action: 'combined_packages', status: 500 })
  await signIn(page, service)
  await page.goto('/#/pages/vip/vip')
  await button(page, '加载失败，点击重试').click()
  await expect(page.getByRole('radio', { name: /创作月卡/ })).toContainText('¥24.00')

  await service.setNextReply({ file: 'coupon.php', action: 'get_available_coupons', held: true, status: 500 })
  await openSheet(page)
  await expect(button(page, '立即支付')).toBeDisabled()
  await service.release()
  await button(page, '加载失败，点击重试').click()
  await expect(sheet(page)).toContainText('实付 ¥24.00')

  // The coupon was used on another device meanwhile.
  await service.set('coupons.1.status', 'used')
  await pay(page)
  await expect(page.getByText('优惠券不可用或已过期')).toBeVisible()
  await closeNotice(page)
  await expect(sheet(page)).toContainText('实付 ¥30.00')
})

test('the credits for a daily check-in and a redeemed code are added once, even if the replies are lost', async ({
  page,
  service,
}) => {
  await openWelfare(page, service)
  await service.setNextReply({ file: 'sign_in_7day.php', action: 'do_sign_in', body: '<html>' })
  await button(page, '立即签到').click()
  await expect(page.getByText('签到失败')).toBeVisible()
  await closeNotice(page)
  await service.setNextReply({ file: 'sign_in_7day.php', action: 'do_sign_in', lose: true })
  await button(page, '立即签到').click()
  await expect(page.getByText('签到成功')).toBeVisible()
  await closeNotice(page)
  await expect(button(page, '已签到')).toBeDisabled()
  await expect(page.getByText('186,900')).toBeVisible()
  await page.clock.setFixedTime(Date.now() + 86_400_000)
  await service.set('checkIns.1.last', '2020-01-01 08:00:00')
  const tabs = page.getByRole('navigation', { name: '主导航' }).filter({ visible: true })
  await tabs.getByText('我的').click()
  await tabs.getByText('会员').click()
  await expect(button(page, '立即签到')).toBeEnabled()

  await button(page, '🎫 CDK兑换').click()
  const code = page.getByPlaceholder('请输入兑换码')
  await code.fill(' word2026 ')
  await service.setNextReply({ file: 'vip.php', action: 'redeem_cdk', ...errorAfterSuccess })
  await button(page, '立即兑换').click()
  await expect(page.getByText('兑换成功！')).toBeVisible()
  await expect(page.getByText('236,900')).toBeVisible()

  await button(page, '🎫 CDK兑换').click()
  await code.fill(' word2026 ')
  await service.setNextReply({ file: 'vip.php', action: 'redeem_cdk', drop: true })
  await button(page, '立即兑换').click()
  await expect(page.getByText('权益尚未到账')).toBeVisible()
  await button(page, '立即兑换').click()
  await expect(page.getByText('兑换码已被使用')).toBeVisible()
  await expect(code).toHaveValue(' word2026 ')
})

test('the wallet leads to the 啾币 packages, and to a purchase with the coupon that the user has chosen', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/wallet/wallet')
  await button(page, '立即充值').click()
  await expect(page.getByText('已选：60 啾币')).toBeVisible()
  await page.getByRole('radio', { name: /^300 啾币/ }).click()
  await button(page, '🎁 邀请有礼').click()
  await page.goBack()
  await expect(page.getByText('已选：300 啾币')).toBeVisible()

  await page.goto('/#/pages/wallet/wallet')
  await page.getByRole('listitem').filter({ hasText: '中秋写作季' }).getByText('去使用').click()
  await expect(page.getByText('已选：创作月卡')).toBeVisible()
  // The user has chosen the coupon 中秋写作季. It stays selected, although another coupon would lower the price more.
  await openPackages(page, '订阅会员')
  await expect(page.getByRole('radio', { name: /会员月卡/ })).toContainText('¥13.00')
  await openSheet(page)
  await expect(page.getByRole('radio', { name: /中秋写作季/ })).toBeChecked()
  await expect(sheet(page)).toContainText('实付 ¥14.40')
})
