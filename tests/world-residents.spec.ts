import type { Page } from '@playwright/test'
import { expect, signIn, test, type Service } from './scene'

const button = (page: Page, name: string, exact = false) => page.getByRole('button', { name, exact })
const sheet = (page: Page, name: string) => page.getByRole('dialog', { name })

/** Opens the page of a world as the user who has created it. */
async function openWorld(page: Page, service: Service, id: number) {
  await signIn(page, service)
  await page.goto(`/#/pages/world-detail/world-detail?id=${id}`)
  await expect(page.getByText('生活在该世界的原著居民')).toBeVisible()
}

const openPicker = (page: Page) => button(page, '添加主角色').first().tap()

test('only finished characters whose era matches the world can be added to it', async ({ page, service }) => {
  await openWorld(page, service, 5)
  await openPicker(page)
  const picker = sheet(page, '添加主角色')
  await picker.getByText('黑猫').tap()
  await expect(page.getByText('该角色资料尚未完善，无法添加为主角色。请先完成角色生成或确认。')).toBeVisible()
  await button(page, '我知道了').tap()
  await picker.getByText('温言').tap()
  await expect(
    page.getByText('该角色为现代角色，不符合当前世界时代（王朝鼎盛），不能作为原住民。'),
  ).toBeVisible()
  await button(page, '我知道了').tap()

  await expect(picker.getByRole('listitem')).toHaveCount(20)
  await picker.getByRole('listitem').last().scrollIntoViewIfNeeded()
  await expect(picker.getByRole('listitem')).toHaveCount(40)
})

test('the role of a resident is kept after a refusal, saved only once after a lost reply, and never discarded without a question', async ({
  page,
  service,
}) => {
  await openWorld(page, service, 5)
  await openPicker(page)
  await sheet(page, '添加主角色').getByText('船长').tap()
  const field = page.getByRole('textbox', { name: '角色身份' })
  await field.fill('血祭官')
  await button(page, '确认添加').tap()
  await expect(page.getByText('检测到角色身份中存在不合规内容')).toBeVisible()
  await button(page, '我知道了').tap()

  await field.fill('第七码头的末代船长')
  const change = { file: 'worldview.php', action: 'add_main_character' }
  await service.setNextReply({ ...change, body: { code: 403, msg: '世界正在审核，请稍后再试' } })
  await button(page, '确认添加').tap()
  await expect(page.getByText('世界正在审核，请稍后再试')).toBeVisible()
  await button(page, '我知道了').tap()
  await page.goBack()
  await expect(field).toBeHidden()
  await sheet(page, '添加主角色').getByText('船长').tap()
  await expect(field).toHaveValue('第七码头的末代船长')

  // The service saves the character, but its reply is lost.
  await service.setNextReply({ ...change, lose: true })
  await button(page, '确认添加').dblclick()
  const resident = button(page, '船长 第七码头...')
  await expect(resident).toBeVisible()
  expect(await service.requests(change.file, change.action)).toHaveLength(2)
  await resident.tap()
  await expect(page.getByText('第七码头的末代船长')).toBeVisible()
  await page.goBack()

  await button(page, '编辑船长').tap()
  await field.fill('摆渡人')
  await service.setNextReply({ file: change.file, action: 'get_main_characters', status: 500 })
  await button(page, '确认修改').tap()
  await button(page, '编辑船长').tap()
  await expect(field).toHaveValue('摆渡人')

  // ✕ asks before it discards the changes to a saved role.
  const close = sheet(page, '编辑主角色').getByRole('button', { name: '关闭' })
  await field.fill('守灯人')
  await close.tap()
  await button(page, '继续创作').tap()
  await expect(field).toHaveValue('守灯人')
  await close.tap()
  await sheet(page, '提示').getByRole('button', { name: '关闭' }).tap()
  await button(page, '编辑船长').tap()
  await expect(field).toHaveValue('摆渡人')
  await page.goBack()
  await expect(button(page, '船长 摆渡人')).toBeVisible()
  await button(page, '移除船长').tap()
  await button(page, '确定').tap()
  await expect(page.getByText('已移除该主角色')).toBeVisible()
  await button(page, '我知道了').tap()
  await expect(button(page, '船长')).toBeHidden()
})

test('a creator can share a private world, and leaves its page after deleting it', async ({
  page,
  service,
}) => {
  await openWorld(page, service, 3)
  const settings = button(page, '世界设置')
  await settings.tap()
  await button(page, '转为共创发布').tap()
  await page.getByLabel('我已阅读并同意以上协议').check()
  await service.setNextReply({ file: 'worldview.php', action: 'switch_world_visibility', drop: true })
  await button(page, '同意并继续').tap()
  await expect(page.getByText('转换失败，请稍后重试')).toBeVisible()
  await button(page, '我知道了').tap()

  // The user accepted the agreement before the first request failed, so the app does not show it again.
  await service.setNextReply({ file: 'worldview.php', action: 'switch_world_visibility', drop: true })
  await service.setNextReply({ file: 'worldview.php', action: 'detail', drop: true })
  await settings.tap()
  await button(page, '转为共创发布').tap()
  await expect(page.getByText('暂时无法确认结果')).toBeVisible()
  await button(page, '我知道了').tap()

  await service.setNextReply({ file: 'worldview.php', action: 'switch_world_visibility', lose: true })
  await settings.tap()
  await button(page, '转为共创发布').tap()
  await expect(page.getByText('已转为共创发布')).toBeVisible()
  await button(page, '我知道了').tap()
  await settings.tap()
  await expect(button(page, '转为共创发布')).toBeHidden()

  await service.setNextReply({ file: 'worldview.php', action: 'delete_world', lose: true })
  await button(page, '删除世界').tap()
  await button(page, '确定').tap()
  await expect(page.getByText('删除成功')).toBeVisible()
  await button(page, '我知道了').tap()
  await expect(page.getByText('生活在该世界的原著居民')).toBeHidden()
  await expect(page).not.toHaveURL(/world-detail/)
})
