import type { Page } from '@playwright/test'
import { expect, errorAfterSuccess, test } from './scene'
import { slide } from './slide'

async function fillRegistration(page: Page) {
  await page.getByPlaceholder('手机号', { exact: true }).fill('13712345678')
  await page.getByText('发送验证码').click()
  await page.getByRole('button', { name: '我知道了' }).click()
  await page.getByPlaceholder(/^密码/).fill('moonlit88')
  await page.getByPlaceholder('验证码').fill('123456')
  await page.getByRole('checkbox').check()
  await slide(page, 1)
}

test('a new user is told which fields are missing, registers, and sees in the creation tab how many messages have arrived', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await page.goto('/#/pages/register/register?invite=QM0001')
  const phone = page.getByPlaceholder('手机号', { exact: true })
  const register = page.getByRole('button', { name: '注册', exact: true })
  await expect(page.getByPlaceholder('邀请码(可选)')).toHaveValue('QM0001')
  await expect(page.getByText('🎁 新用户专享礼包')).toBeVisible()

  for (const wrong of ['12345678901', '1371234567', '1371234567a']) {
    await phone.fill(wrong)
    await page.getByText('发送验证码').click()
    await expect(page.getByText('手机号格式不正确')).toBeVisible()
    await page.clock.fastForward(5000)
    await expect(page.getByText('手机号格式不正确')).toBeHidden()
  }
  await phone.fill('')
  await page.keyboard.insertText('+86 137-1234-5678')
  await expect(phone).toHaveValue('13712345678')
  await page.getByText('发送验证码').click()
  await expect(page.getByText('验证码已发送到您的手机，请注意查收')).toBeVisible()
  await page.getByRole('button', { name: '我知道了' }).click()
  await expect(page.getByText(/^(60|5\d)s后重发$/)).toBeDisabled()
  await page.clock.fastForward(61_000)
  await expect(page.getByText('发送验证码')).toBeEnabled()
  expect(await service.requests('index.php', 'send_sms_code')).toHaveLength(1)

  await register.click()
  await expect(page.getByText('请填写完整信息')).toBeVisible()
  await page.getByPlaceholder(/^密码/).fill('moonlit88')
  await page.getByPlaceholder('验证码').fill('123456')
  await register.click()
  await expect(page.getByText('请阅读并同意用户隐私协议')).toBeVisible()
  await page.getByText('我已阅读并同意', { exact: true }).click()
  await register.click()
  await expect(page.getByText('请完成滑动验证')).toBeVisible()
  await slide(page, 0.8)
  await expect(page.getByText('验证通过')).toBeVisible()

  await service.setNextReply({ file: 'index.php', action: 'register_with_sms', drop: true })
  await register.click()
  await expect(page.getByText('网络中断，请重试。若多次失败请联系客服。')).toBeVisible()
  await page.getByRole('button', { name: '知道了' }).click()
  await service.setNextReply({
    file: 'index.php',
    action: 'register_with_sms',
    body: { code: '200', msg: 'ok' },
  })
  await register.click()
  await expect(page.getByText('注册失败，请重试')).toBeVisible()
  await page.getByRole('button', { name: '知道了' }).click()
  await register.click()
  await expect(page.getByText('注册成功!注册即送VIP会员7天')).toBeVisible()
  await expect(page).toHaveURL(/#\/pages\/novels\/novels$/)
  expect(await page.evaluate(() => localStorage.getItem('token'))).toBeTruthy()
  const user = await page.evaluate(() => Number(JSON.parse(localStorage.user).id))
  await service.fill({ kind: 'messages', count: 2, user })
  await expect(page.getByRole('navigation', { name: '主导航' })).toContainText('2')
})

test('a new user is signed in even if the service fails right after the registration', async ({
  page,
  service,
}) => {
  await page.goto('/#/pages/register/register')
  await fillRegistration(page)
  await service.setNextReply({ file: 'index.php', action: 'register_with_sms', ...errorAfterSuccess })
  await page.getByRole('button', { name: '注册', exact: true }).click()
  await expect(page.getByText('注册成功!注册即送VIP会员7天')).toBeVisible()
  await expect(page).toHaveURL(/#\/pages\/novels\/novels$/)
})

test('a guest who wants to chat with a character can register and finds the chat open', async ({ page }) => {
  await page.goto('/#/pages/chat/chat?character_id=1')
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByRole('button', { name: '注册' }).click()
  await fillRegistration(page)
  await page.getByRole('button', { name: '注册', exact: true }).click()
  await expect(page).toHaveURL(/chat\?character_id=1$/)
  await expect(page.getByRole('textbox')).toBeEnabled()
})
