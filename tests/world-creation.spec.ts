import type { Page } from '@playwright/test'
import { expect, signIn, test, type Service } from './scene'

const button = (page: Page, name: string) => page.getByRole('button', { name })

async function openRules(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/co-create-worldview/co-create-worldview')
  const next = button(page, '下一步：定义规则')
  await expect(next).toBeDisabled()
  for (const dimension of await page.getByRole('group').all())
    await dimension.getByRole('button').first().tap()
  await next.tap()
  await expect(page.getByText('这个世界有无特殊力量')).toBeVisible()
}

test('a power that was written about is taken back only on purpose', async ({ page, service }) => {
  await openRules(page, service)
  const power = button(page, '灵气修炼')
  await power.tap()
  await page.getByRole('textbox', { name: '自定义名称' }).fill('听雨诀')
  await button(page, '保存配置').tap()
  await expect(power).toContainText('(已配置)')

  await power.tap()
  await expect(page.getByRole('textbox', { name: '自定义名称' })).toHaveValue('听雨诀')
  await button(page, '取消选择该规则').tap()
  await expect(power).toHaveAttribute('aria-pressed', 'false')

  await button(page, '体魄武道').tap()
  await button(page, '无特殊力量').tap()
  await expect(page.getByRole('group', { name: '特殊力量' }).locator('[aria-pressed=true]')).toHaveText(
    /无特殊力量/,
  )
})
