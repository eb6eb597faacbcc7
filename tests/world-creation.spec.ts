import type { Page } from '@playwright/test'
import { expect, signIn, test } from './scene'
import { openRules } from './world'

const button = (page: Page, name: string) => page.getByRole('button', { name })

test('a tap on 无特殊力量 or 无等级体系 does not delete the description of the power or level system chosen before', async ({
  page,
  service,
}) => {
  await openRules(page, service)
  const power = button(page, '灵气修炼')
  await power.tap()
  await page.getByRole('textbox', { name: '自定义名称' }).fill('听雨诀')
  await button(page, '保存配置').tap()
  await expect(power).toContainText('(已配置)')

  // The option 无特殊力量 is beside the powers and easily tapped by mistake. So it does not delete the description of a
  // power.
  await button(page, '无特殊力量').tap()
  await power.tap()
  await expect(page.getByRole('textbox', { name: '自定义名称' })).toHaveValue('听雨诀')
  await button(page, '取消选择该规则').tap()
  await expect(power).toHaveAttribute('aria-pressed', 'false')

  await button(page, '体魄武道').tap()
  await button(page, '无特殊力量').tap()
  await expect(page.getByRole('group', { name: '特殊力量' }).locator('[aria-pressed=true]')).toHaveText(
    /无特殊力量/,
  )

  // Choosing 无等级体系 does not delete the texts of the level system that was chosen before.
  const system = page.getByRole('textbox', { name: '体系名称' })
  await button(page, '修真九境').tap()
  await system.fill('听雨九境')
  await button(page, '保存配置').tap()
  await button(page, '修真九境').tap()
  await system.fill('听雪九境')
  await button(page, '关闭').last().tap()
  await page.getByRole('dialog', { name: '提示' }).getByRole('button', { name: '关闭' }).tap()
  await button(page, '修真九境').tap()
  await expect(system).toHaveValue('听雨九境')
  await button(page, '保存配置').tap()
  await button(page, '无等级体系').tap()
  await button(page, '保存配置').tap()
  await button(page, '修真九境').tap()
  await expect(system).toHaveValue('听雨九境')
})

test('forbidden texts in the rules stop the user, but an unreachable moderation service does not', async ({
  page,
  service,
}) => {
  await openRules(page, service)
  const next = button(page, '下一步：规划地理')
  await next.tap()
  await expect(page.getByText('请先选择这个世界有无特殊力量')).toBeVisible()
  await button(page, '灵气修炼').tap()
  await page.getByRole('textbox', { name: '自定义名称' }).fill('血祭之术')
  await button(page, '保存配置').tap()
  await button(page, '无等级体系').tap()
  await button(page, '关闭').last().tap()

  await next.tap()
  await expect(page.getByText('检测到自定义规则中存在不合规内容，请修改后再继续：')).toContainText(
    '【特殊力量【血祭之术】- 自定义名称】：包含血腥暴力内容',
  )
  const check = { file: 'worldview.php', action: 'content_moderation' }
  await service.setNextReply({ ...check, status: 429, body: { code: 429, msg: '请一分钟后再试' } })
  await next.tap()
  await expect(page.getByText('请一分钟后再试')).toBeVisible()
  await service.setNextReply({ ...check, drop: true })
  await next.tap()
  await expect(page.getByText('设计你的世界')).toBeVisible()
})

test('an unfinished world is restored after a reload, with the unsaved texts of a closed sheet, until the user discards it', async ({
  page,
  service,
}) => {
  await openRules(page, service)
  await button(page, '灵气修炼').tap()
  await page.getByRole('textbox', { name: '运行规则' }).fill('落雨时才能吐纳')
  await button(page, '关闭').first().tap()
  await page.reload()
  await expect(button(page, '灵气修炼')).toHaveAttribute('aria-pressed', 'true')
  await button(page, '无等级体系').tap()
  await button(page, '关闭').last().tap()
  await button(page, '下一步：规划地理').tap()
  await expect(page.getByText('「灵气修炼」里填写的内容还没有保存')).toBeVisible()
  await button(page, '返回保存').tap()
  await button(page, '灵气修炼').tap()
  await expect(page.getByRole('textbox', { name: '运行规则' })).toHaveValue('落雨时才能吐纳')
  await button(page, '保存配置').tap()

  await page.goBack()
  await expect(page.getByText('返回后将不会保存任何数据，确定要返回吗？')).toBeVisible()
  await button(page, '确定').tap()
  await expect(page.getByRole('heading', { name: '创作中心' })).toBeVisible()
  await page.goto('/co-create/worldview/create')
  await expect(button(page, '下一步：定义规则')).toBeDisabled()
})

test('era options that failed to load can be loaded again', async ({ page, service }) => {
  await signIn(page, service)
  await service.setNextReply({ file: 'worldview.php', action: 'get_era_dimensions', body: { code: 500 } })
  await page.goto('/co-create/worldview/create')
  await expect(page.getByText('时代维度加载失败(code=500)')).toBeVisible()
  await button(page, '重新加载').tap()
  await expect(page.getByRole('group', { name: '文明阶段' })).toBeVisible()
})
