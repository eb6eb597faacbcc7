import type { Page } from '@playwright/test'
import { button, expect, errorAfterSuccess, timeoutAfterSuccess, signIn, test, type Service } from './scene'

const file = 'creator_center.php'
const sheet = (page: Page, name: string) => page.getByRole('dialog', { name })
const entries = (page: Page, name: string) => sheet(page, name).getByRole('article')
const dismiss = (page: Page) => button(page, '我知道了').click()
const sent = async (service: Service, action: string) => (await service.requests(file, action)).length

async function open(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/creator-center/creator-center')
  await expect(page.getByText('成就收集进度')).toBeVisible()
}

test('a user exchanges points for experience, reaches the next level and can claim its achievement, but cannot exchange too many', async ({
  page,
  service,
}) => {
  await open(page, service)
  const achievement = page.getByRole('button', { name: /掌灯人/ })
  await expect(achievement).toContainText('4/5还差 1')
  await button(page, '积分记录').click()
  await button(page, '积分兑换经验').click()
  const field = page.getByPlaceholder('请输入兑换积分')
  for (const [typed, message] of [
    ['', '请输入要兑换的积分'],
    ['1281', '积分不足'],
  ]) {
    await field.fill(typed)
    await button(page, '确认兑换').click()
    await expect(page.getByText(message, { exact: true })).toBeVisible()
    await dismiss(page)
  }
  expect(await sent(service, 'exchange_points_to_exp')).toBe(0)
  await field.fill('320')
  await button(page, '确认兑换').dblclick()
  await expect(page.getByText('兑换成功，恭喜升级到 Lv.5！')).toBeVisible()
  await dismiss(page)
  await expect(page.getByText('Lv.5 长夜掌灯')).toBeVisible()
  await expect(page.getByRole('button', { name: '960 积分商城' })).toBeVisible()
  await expect(achievement).toContainText('立即领取')
  expect(await sent(service, 'exchange_points_to_exp')).toBe(1)
})

test('an exchange of points or a withdrawal of money whose reply was lost is found in the records and not sent again', async ({
  page,
  service,
}) => {
  await open(page, service)
  for (const { openDialog, placeholder, buttonText, action, records, texts } of [
    {
      openDialog: async () => {
        await button(page, '积分记录').click()
        await button(page, '积分兑换经验').click()
      },
      placeholder: '请输入兑换积分',
      buttonText: '确认兑换',
      action: 'exchange_points_to_exp',
      records: 'get_points_logs',
      texts: {
        failed: '兑换失败，请稍后重试',
        unknown: '网络中断，请先查看积分记录，避免重复兑换',
        earlier: '上一笔兑换已成功，请在积分记录中查看',
        done: '兑换成功',
      },
    },
    {
      openDialog: () => button(page, '申请提现').click(),
      placeholder: '请输入提现金额',
      buttonText: '提交申请',
      action: 'withdraw_apply',
      records: 'get_withdraw_records',
      texts: {
        failed: '提现失败，请稍后重试',
        unknown: '网络中断，请先查看提现记录，避免重复提现',
        earlier: '上一笔提现已提交，请在提现记录中查看',
        done: '提现申请已提交，平台将尽快人工打款',
      },
    },
  ]) {
    const says = async (text: string) => {
      await button(page, buttonText).click()
      await expect(page.getByText(text, { exact: true })).toBeVisible()
      await dismiss(page)
    }
    await openDialog()
    await page.getByPlaceholder(placeholder).fill('110')
    await service.setNextReply({ file, action, drop: true })
    await says(texts.failed)
    // This time the service carries out the request, but its reply is lost. The app loads the records three times: to
    // check the first attempt, before this request, and after it. The last time fails, so the app cannot tell whether
    // the request was successful.
    await service.setNextReply({ file, action, ...timeoutAfterSuccess })
    await service.setNextReply({ file, action: records, times: 2 })
    await service.setNextReply({ file, action: records, drop: true })
    await says(texts.unknown)
    await says(texts.earlier)
    expect(await sent(service, action)).toBe(2)

    await openDialog()
    await page.getByPlaceholder(placeholder).fill('120')
    await service.setNextReply({ file, action, ...timeoutAfterSuccess })
    await says(texts.done)
  }
  await expect(page.getByText('¥38.40', { exact: true })).toBeVisible()
})

test('a withdrawal of money that succeeded in spite of a server error is not sent again', async ({
  page,
  service,
}) => {
  await open(page, service)
  const amount = page.getByPlaceholder('请输入提现金额')
  await service.setNextReply({ file, action: 'withdraw_apply', ...errorAfterSuccess, held: true })
  await button(page, '申请提现').click()
  await amount.fill('110')
  await button(page, '提交申请').click()
  await expect.poll(() => sent(service, 'withdraw_apply')).toBe(1)
  await page.goto('/#/pages/profile/profile')
  await page.goto('/#/pages/creator-center/creator-center')
  await button(page, '申请提现').click()
  await amount.fill('110')
  await expect(button(page, '提交中...')).toBeDisabled()
  await service.release()
  await expect(page.getByText('提现申请已提交，平台将尽快人工打款')).toBeVisible()
  await dismiss(page)
  // The user opened this dialog again while the first withdrawal was still being sent. If it stayed open, another tap
  // would withdraw the money twice.
  await expect(amount).toBeHidden()

  await button(page, '申请提现').click()
  await amount.fill('120')
  await service.setNextReply({ file, action: 'withdraw_apply', ...errorAfterSuccess })
  await service.setNextReply({ file, action: 'get_withdraw_records' })
  await service.setNextReply({ file, action: 'get_withdraw_records', drop: true })
  for (const message of [
    '网络中断，请先查看提现记录，避免重复提现',
    '上一笔提现已提交，请在提现记录中查看',
  ]) {
    await button(page, '提交申请').click()
    await expect(page.getByText(message)).toBeVisible()
    await dismiss(page)
  }
  expect(await sent(service, 'withdraw_apply')).toBe(2)
})

test('if exchanging points for experience has failed, a later purchase that costs the same number of points is not mistaken for the exchange', async ({
  page,
  service,
}) => {
  await open(page, service)
  const action = 'exchange_points_to_exp'
  const exchange = async (message: string) => {
    await page.getByPlaceholder('请输入兑换积分').fill('20')
    await button(page, '确认兑换').click()
    await expect(page.getByText(message, { exact: true })).toBeVisible()
    await dismiss(page)
  }
  await button(page, '积分记录').click()
  await button(page, '积分兑换经验').click()
  await service.setNextReply({ file, action, status: 500, body: { code: 500, msg: '服务器错误' } })
  await exchange('兑换失败，请稍后重试')
  const goods = { id: 900, user_id: 1, kind: 'points', change_name: '商城兑换', delta: -20 }
  await service.set('creatorHistories.900', { ...goods, created_at: '2030-01-01 08:00:00' })
  await exchange('兑换成功')
  expect(await sent(service, action)).toBe(2)
})

test('if the service refuses a withdrawal of money, the user sees the reason', async ({ page, service }) => {
  await service.set('creators.1.realname_status', 1)
  await open(page, service)
  await button(page, '申请提现').click()
  await expect(page.getByPlaceholder('请输入提现金额')).toHaveValue('268.40')
  await expect(page.getByText('当前未完成实名核验，无法提现。')).toBeVisible()
  await page.getByPlaceholder('请输入提现金额').fill('50')
  await button(page, '提交申请').click()
  await expect(page.getByText('请先完成实名核验')).toBeVisible()
  expect((await service.requests(file, 'withdraw_apply'))[0].body).toEqual({ amount: 50 })

  const data = { is_signed: 1, creator_income: null }
  await service.setNextReply({ file, action: 'get_overview', body: { code: 200, data } })
  await page.reload()
  await button(page, '申请提现').click()
  await expect(page.getByPlaceholder('请输入提现金额')).toHaveValue('0')
})

test('records of experience that arrive late do not appear among those of income, and records that failed to load can be retried', async ({
  page,
  service,
}) => {
  await open(page, service)
  await service.setNextReply({ file, action: 'get_exp_logs', held: true })
  const late = page.waitForResponse(/get_exp_logs/)
  await button(page, '经验记录').click()
  await button(page, '关闭').click()
  await button(page, '查看明细 >').click()
  await expect(entries(page, '稿费明细')).toHaveCount(20)
  await service.release()
  await late
  await expect(entries(page, '稿费明细').nth(3)).toContainText('-3.50')

  await service.setNextReply({ file, action: 'get_income_logs', drop: true })
  await entries(page, '稿费明细').last().scrollIntoViewIfNeeded()
  await button(page, '加载失败，点击重试').click()
  await expect(entries(page, '稿费明细')).toHaveCount(24)
  await button(page, '关闭').click()

  await service.setNextReply({ file, action: 'get_level_logs', body: { code: 500, msg: '服务繁忙' } })
  await button(page, '等级记录').click()
  await button(page, '加载失败，点击重试').click()
  await expect(entries(page, '等级变化记录').first()).toContainText('升级至 Lv.4 渡口执笔')
  await button(page, '关闭').click()

  await service.setNextReply({ file, action: 'get_growth_guide', body: { guide: { notes: ['先写起来。'] } } })
  await button(page, '如何提升').click()
  await expect(page.getByText('先写起来。')).toBeVisible()
  await button(page, '关闭').click()
  await button(page, '如何提升').click()
  await expect(sheet(page, '如何提升')).toContainText('发布章节+20 经验')
})
