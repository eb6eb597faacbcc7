import { expect, signIn, test } from './scene'

test('logging out ends the login on the phone even when the service does not answer', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/profile/profile')
  await page.evaluate(() => void (localStorage.debug_prompt = '"雨夜，桥上"'))
  const logout = page.getByRole('button', { name: '退出登录' })

  await logout.click()
  await page.getByRole('button', { name: '取消' }).click()
  expect(await service.requests('index.php', 'logout')).toHaveLength(0)

  await service.setNextReply({ file: 'index.php', action: 'logout', drop: true })
  await logout.click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('已成功退出登录')).toBeVisible()
  await page.getByRole('button', { name: '我知道了' }).click()
  await expect(page).toHaveURL(/#\/pages\/index\/index$/)

  await page.getByRole('button', { name: '我的' }).click()
  await expect(page.getByText('欢迎回来')).toBeVisible()
  expect(
    await page.evaluate(() =>
      ['token', 'user', 'unreadCount', 'debug_prompt'].filter((key) => key in localStorage),
    ),
  ).toEqual([])
})
