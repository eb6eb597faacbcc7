import type { Page } from '@playwright/test'
import { logIn } from './log-in'
import { button, expect, errorAfterSuccess, timeoutAfterSuccess, signIn, test, type Service } from './scene'

const amount = (page: Page) => page.getByPlaceholder('请输入提现金额')
const card = (page: Page) => page.getByRole('button', { name: /行 6/ })
const unknownResult = '网络中断，请先查看提现记录，避免重复提现'

const countWithdrawals = async (service: Service) =>
  (await service.requests('wallet.php', 'create_withdrawal')).length

/** Opens the withdrawal page with a bank card whose owner has already been verified. */
async function openWithdrawal(page: Page, service: Service) {
  await signIn(page, service)
  await service.set('bankCards.1.is_verified', true)
  await page.goto('/#/pages/invite/invite')
  await button(page, '去提现').click()
  await expect(card(page)).toBeVisible()
  await amount(page).fill('100')
}

test('a withdrawal is sent once, after the card owner was verified and the user has confirmed again', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/withdraw/withdraw')
  await expect(card(page)).toContainText('中国工商银行')
  for (const bank of ['招商银行', '中国工商银行']) {
    await card(page).click()
    await page.getByRole('dialog', { name: '选择银行卡' }).getByText(bank).click()
    await expect(card(page)).toContainText(bank)
  }
  await amount(page).fill('5')
  await button(page, '确认提现').click()
  await expect(page.getByText('单笔提现金额不能低于10元')).toBeVisible()
  await button(page, '确定').click()
  await amount(page).fill('100')
  await button(page, '确认提现').click()
  const number = page.getByPlaceholder('请输入身份证号')
  await number.fill('110101199003070010')
  await button(page, '核验身份与银行卡').click()
  await expect(page.getByText('身份证号与银行卡持卡人不一致')).toBeVisible()
  await button(page, '确定').click()
  await expect(number).toHaveValue('')
  await number.fill('11010119900307001X')
  await button(page, '核验身份与银行卡').click()
  await expect(page.getByText('核验通过，请确认提现')).toBeVisible()
  await button(page, '确定').click()
  expect(await countWithdrawals(service)).toBe(0)

  await button(page, '确认提现').dblclick()
  await expect(page.getByText('提现申请已提交，请等待审核')).toBeVisible()
  await expect(page).toHaveURL(/withdraw-records$/)
  await expect(page.getByRole('article').first()).toContainText('-¥100.00')
  expect(await countWithdrawals(service)).toBe(1)
  await page.goBack()
  await expect(page.getByText('¥226.80')).toBeVisible()
  await expect(amount(page)).toHaveValue('')
})

test('a withdrawal whose reply was lost is not sent again if the service has created it', async ({
  page,
  service,
}) => {
  await openWithdrawal(page, service)
  await amount(page).fill('326.80')
  const create = { file: 'wallet.php', action: 'create_withdrawal' }
  await service.setNextReply({ ...create, drop: true })
  await button(page, '确认提现').click()
  await expect(page.getByText(unknownResult)).toBeVisible()
  await button(page, '确定').click()

  // The app does not know whether the service has created the first withdrawal. It loads the list of withdrawals to
  // find out, but this fails, too. So the app must not send a second withdrawal.
  await service.setNextReply({ file: 'wallet.php', action: 'withdrawals', drop: true })
  await button(page, '确认提现').click()
  await expect(page.getByText(unknownResult)).toBeVisible()
  await button(page, '确定').click()

  await service.setNextReply({ ...create, ...timeoutAfterSuccess, status: 502 })
  await button(page, '确认提现').click()
  await expect(page.getByText(unknownResult)).toBeVisible()
  await expect(page.getByText('¥0.00')).toBeVisible()
  expect(await countWithdrawals(service)).toBe(2)

  // The app remembers the withdrawal even if it is restarted before the outcome is known.
  await page.reload()
  await expect(card(page)).toBeVisible()
  await amount(page).fill('326.80')
  await button(page, '确认提现').click()
  await expect(page.getByText('上一笔提现已提交，请在提现记录中查看')).toBeVisible()
  await expect(page).toHaveURL(/withdraw-records$/)
  await expect(page.getByRole('article').first()).toContainText('-¥326.80')
  expect(await countWithdrawals(service)).toBe(2)
})

test('if the service reports an error although it has created the withdrawal, the app tells the user that the withdrawal was requested', async ({
  page,
  service,
}) => {
  await openWithdrawal(page, service)
  const create = { file: 'wallet.php', action: 'create_withdrawal' }
  await service.setNextReply({ ...create, ...errorAfterSuccess, lose: false })
  await button(page, '确认提现').click()
  await expect(page.getByText('服务器繁忙')).toBeVisible()
  await button(page, '确定').click()

  await service.setNextReply({ ...create, ...errorAfterSuccess })
  await button(page, '确认提现').click()
  await expect(page.getByText('提现申请已提交')).toBeVisible()
  await expect(page).toHaveURL(/withdraw-records$/)
  await expect(page.getByText('审核中')).toHaveCount(2)
})

test('a withdrawal whose reply was lost is found even if the service does not send the number of withdrawals', async ({
  page,
  service,
}) => {
  await page.route('**/wallet.php?action=withdrawals*', async (route) => {
    const reply = await (await route.fetch()).json()
    await route.fulfill({ json: { ...reply, data: { list: reply.data.list } } })
  })
  await openWithdrawal(page, service)
  await service.setNextReply({ file: 'wallet.php', action: 'create_withdrawal', ...timeoutAfterSuccess })
  for (const message of [unknownResult, '上一笔提现已提交，请在提现记录中查看']) {
    await button(page, '确认提现').click()
    await expect(page.getByText(message)).toBeVisible()
    await button(page, '确定').click()
  }
  expect(await countWithdrawals(service)).toBe(1)
})

test('if the app cannot find out whether a withdrawal has arrived, the user must confirm before requesting it again', async ({
  page,
  service,
}) => {
  await openWithdrawal(page, service)
  const refusal = { status: 403, body: { code: 403, msg: '暂时无法查看' } }
  await service.setNextReply({ file: 'wallet.php', action: 'withdrawals', ...refusal, times: 9 })
  await service.setNextReply({ file: 'wallet.php', action: 'create_withdrawal', drop: true })
  await button(page, '确认提现').click()
  await expect(page.getByText(unknownResult)).toBeVisible()
  await button(page, '确定').click()

  const question = page.getByText('上次可能已经提交，再次提交可能重复。仍要继续吗？')
  await button(page, '确认提现').click()
  await expect(question).toBeVisible()
  await button(page, '取消').click()
  await expect(button(page, '确认提现')).toBeEnabled()
  expect(await countWithdrawals(service)).toBe(1)
  await button(page, '确认提现').click()
  await button(page, '继续提交').click()
  await expect(page.getByText('提现申请已提交，请等待审核')).toBeVisible()
  expect(await countWithdrawals(service)).toBe(2)
})

test('a user who returns while a withdrawal is being sent sees its result and cannot send another', async ({
  page,
  service,
}) => {
  await openWithdrawal(page, service)
  await service.setNextReply({ file: 'withdraw_verification.php', action: 'precheck', held: true })
  const checking = page.waitForRequest(/precheck/)
  await button(page, '确认提现').click()
  const checked = (await checking).response()
  await page.goBack()
  await service.release()
  await checked
  await button(page, '去提现').click()
  await expect(card(page)).toBeVisible()
  expect(await countWithdrawals(service)).toBe(0)

  await service.setNextReply({ file: 'wallet.php', action: 'create_withdrawal', held: true })
  await amount(page).fill('100')
  const creating = page.waitForRequest(/create_withdrawal/)
  await button(page, '确认提现').click()
  await creating
  await page.goBack()
  await button(page, '去提现').click()
  await expect(button(page, '提交中...')).toBeDisabled()
  await service.release()
  await expect(page.getByText('提现申请已提交，请等待审核')).toBeVisible()
  await expect(page).toHaveURL(/withdraw-records$/)
  expect(await countWithdrawals(service)).toBe(1)

  // This time the service creates the withdrawal while the user is on another page. The user learns this after
  // opening the withdrawal page again.
  await page.goBack()
  await amount(page).fill('20')
  await service.setNextReply({ file: 'wallet.php', action: 'create_withdrawal', held: true })
  const again = page.waitForRequest(/create_withdrawal/)
  await button(page, '确认提现').click()
  const created = (await again).response()
  await page.goBack()
  await service.release()
  await created
  await button(page, '去提现').click()
  await expect(page.getByText('提现申请已提交，请等待审核')).toBeVisible()
  await expect(amount(page)).toHaveValue('')
  expect(await countWithdrawals(service)).toBe(2)
})

test('if the login expires during a withdrawal, the amount is kept and no money is sent twice', async ({
  page,
  service,
}) => {
  await openWithdrawal(page, service)
  for (const { file, action } of [
    { file: 'withdraw_verification.php', action: 'precheck' },
    { file: 'wallet.php', action: 'create_withdrawal' },
  ]) {
    await service.setNextReply({ file, action, status: 401, body: { code: 401, msg: '请先登录' } })
    await button(page, '确认提现').click()
    await expect(page.getByText('登录已过期，请重新登录')).toBeVisible()
    await logIn(page)
    await expect(amount(page)).toHaveValue('100')
  }
  await button(page, '确认提现').click()
  await expect(page.getByText('提现申请已提交，请等待审核')).toBeVisible()
  await expect(page).toHaveURL(/withdraw-records$/)
  await expect(page.getByText('审核中')).toHaveCount(2)
})
