import { expect, test } from './scene'
import { slide } from './slide'

test('after a password was reset by phone, only the new one works', async ({ page, service }) => {
  await page.goto('/#/pages/login/login')
  await page.getByText('忘记密码？').click()

  const phone = page.getByPlaceholder('手机号', { exact: true })
  await phone.fill('12345678901')
  await page.getByText('发送验证码').click()
  await expect(page.getByText('请输入正确的手机号')).toBeVisible()
  await phone.fill('13800000000')
  await phone.press('Enter')
  await page.getByRole('button', { name: '我知道了' }).click()

  const code = page.getByPlaceholder('验证码')
  await code.fill('000000')
  await page.getByText('验证验证码').click()
  await expect(page.getByText('验证码错误或已过期')).toBeVisible()
  await code.fill('123456')
  await page.getByText('验证验证码').click()

  const change = page.getByRole('button', { name: '重置密码' })
  await page.getByPlaceholder('新密码').fill('river')
  await change.click()
  await expect(page.getByText('密码长度不能少于6位')).toBeVisible()
  await page.getByPlaceholder('新密码').fill('riverside')
  await change.click()
  await expect(page.getByText('两次输入的密码不一致')).toBeVisible()
  await page.getByPlaceholder('确认密码').fill('riverside')
  // The service saves the new password, but its reply is lost. The app then tries to log in with the new password,
  // but this request fails, too.
  await service.setNextReply({ file: 'index.php', action: 'reset_password', lose: true })
  await service.setNextReply({ file: 'index.php', action: 'login', drop: true })
  await change.click()
  await expect(page.getByText(/^网络中断/)).toBeVisible()
  await change.click()
  await expect(page.getByText('密码重置成功')).toBeVisible()

  await expect(page.getByText('欢迎回来')).toBeVisible()
  await slide(page, 1)
  await page.getByText('我已阅读并同意').click()
  await page.getByPlaceholder('请输入用户名或手机号').fill('13800000000')
  const password = page.getByPlaceholder('请输入密码')
  await password.fill('quillmere')
  await password.press('Enter')
  await expect(page.getByText('用户名或密码错误')).toBeVisible()
  await page.getByRole('button', { name: '我知道了' }).click()
  await password.fill('riverside')
  await password.press('Enter')
  await expect(page.getByText('登录成功')).toBeVisible()
})
