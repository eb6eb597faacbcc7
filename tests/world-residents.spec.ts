import type { Page } from '@playwright/test'
import { expect, signIn, test, type Service } from './scene'

const button = (page: Page, name: string, exact = false) => page.getByRole('button', { name, exact })
const sheet = (page: Page, name: string) => page.getByRole('dialog', { name })

/** As its creator. */
async function openWorld(page: Page, service: Service, id: number) {
  await signIn(page, service)
  await page.goto(`/#/pages/world-detail/world-detail?id=${id}`)
  await expect(page.getByText('生活在该世界的原著居民')).toBeVisible()
}

const openPicker = (page: Page) => button(page, '添加主角色').first().tap()

test('only finished characters of its own time come to live in a world', async ({ page, service }) => {
  await openWorld(page, service, 5)
  await openPicker(page)
  const picker = sheet(page, '添加主角色')
  await picker.getByText('黑猫').tap()
  await expect(page.getByText('该角色资料尚未完善，无法添加为主角色。请先完成角色生成或确认。')).toBeVisible()
  await button(page, '我知道了').tap()
  await picker.getByText('程远').tap()
  await expect(
    page.getByText('该角色为现代角色，不符合当前世界时代（王朝鼎盛），不能作为原住民。'),
  ).toBeVisible()
  await button(page, '我知道了').tap()

  await expect(picker.getByRole('listitem')).toHaveCount(20)
  await picker.getByRole('listitem').last().scrollIntoViewIfNeeded()
  await expect(picker.getByRole('listitem')).toHaveCount(40)
})
