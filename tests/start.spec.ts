import { expect, test } from './scene'

test('a fresh start shows the home tab without asking for a login', async ({ page }) => {
  await page.goto('/')
  for (const tab of ['首页', '发现', '创作中心', '会员', '我的'])
    await expect(page.getByText(tab, { exact: true }).first()).toBeVisible()
  await expect(page).toHaveURL(/#\/pages\/index\/index$/)
})
