import type { Page } from '@playwright/test'
import { button, expect, signIn, test } from './scene'

const template = (page: Page, name: string) => page.getByRole('article').filter({ hasText: name })

test('the user creates a template, opens it in the editor and deletes it', async ({ page, service }) => {
  await signIn(page, service)
  await page.goto('/#/pages/profile/profile')
  await page.getByText('我的模板').tap()
  await expect(template(page, '副本速写')).toBeVisible()
  await expect(page.getByText('旧案迷踪')).toBeHidden()

  await button(page, '+ 新建模板').tap()
  await page.getByPlaceholder('请输入模板名称').fill('夜航')
  await page.getByPlaceholder('请输入模板分类').fill('悬疑')
  await button(page, '保存').tap()
  await expect(page.getByText('请填写所有字段名称')).toBeVisible()
  await page.getByPlaceholder('字段名称').fill('船名')
  await button(page, '+ 添加字段').tap()
  await expect(page.getByPlaceholder('字段名称').last()).toBeFocused()
  await page.keyboard.type('航线')
  // A double tap on 移除 removes only one field.
  await button(page, '+ 添加字段').tap()
  await button(page, '+ 添加字段').tap()
  await page.keyboard.type('罗盘')
  await button(page, '移除').dblclick()
  await expect(page.getByPlaceholder('字段名称')).toHaveCount(3)
  await service.setNextReply({ file: 'template.php', action: 'create', body: { code: 500 } })
  await button(page, '保存').tap()
  await expect(page.getByText('保存失败')).toBeVisible()
  await service.setNextReply({ file: 'template.php', action: 'create', lose: true })
  await button(page, '保存').tap()
  await expect(page.getByText('保存成功')).toBeVisible()

  // 返回 leads back to the list that the editor was opened from, and does not open the list a second time.
  await template(page, '夜航').getByRole('button', { name: '编辑' }).tap()
  await button(page, '返回').last().tap()
  await service.setNextReply({ file: 'template.php', action: 'delete', drop: true })
  await template(page, '夜航').getByRole('button', { name: '删除' }).tap()
  const box = page.getByRole('dialog', { name: '确认删除' })
  await box.getByRole('button', { name: '删除' }).tap()
  await expect(page.getByText('删除失败，请重试')).toBeVisible()
  await service.setNextReply({ file: 'template.php', action: 'delete', lose: true })
  await box.getByRole('button', { name: '删除' }).tap()
  await expect(template(page, '夜航')).toBeHidden()
  await page.goBack()
  await expect(page).toHaveURL(/profile\/profile/)
})

test('a template that could not be loaded cannot be overwritten', async ({ page, service }) => {
  await signIn(page, service)
  await service.set('templates.9.fields', '[{"field":')
  await page.goto('/#/pages/template-edit/template-edit?id=9')
  await expect(page.getByText('加载失败，请重试')).toBeVisible()
  await expect(button(page, '保存')).toBeDisabled()
  await service.set('templates.9.fields', '[{"field":"线索","type":"text","required":"0","hint":"三条"}]')
  await button(page, '加载失败，点击重试').tap()
  await page.getByPlaceholder('字段名称').fill('三条线索')

  // The unsaved text is kept when the user leaves the page. It is also kept if the user presses Back when the app
  // offers to restore it.
  await page.goBack()
  await expect(page).toHaveURL(/index\/index/)
  await page.goto('/#/pages/template-edit/template-edit?id=9')
  await expect(button(page, '恢复')).toBeVisible()
  await page.goBack()
  await expect(button(page, '恢复')).toBeHidden()
  await page.reload()
  await button(page, '恢复').tap()
  await expect(page.getByPlaceholder('字段名称')).toHaveValue('三条线索')
  await button(page, '保存').tap()
  await expect(page).toHaveURL(/templates\/templates/)
  expect(JSON.parse(await service.get('templates.9.fields'))).toEqual([
    { field: '三条线索', type: 'textarea', required: 0, hint: '三条' },
  ])
})

test('the form of a template cannot be changed while it is being saved', async ({ page, service }) => {
  await signIn(page, service)
  await page.goto('/#/pages/template-edit/template-edit')
  const category = page.getByPlaceholder('请输入模板分类')
  await page.getByPlaceholder('请输入模板名称').fill('夜航')
  await category.fill('悬疑')
  await page.getByPlaceholder('字段名称').fill('船名')
  await service.setNextReply({ file: 'template.php', action: 'create', held: true })
  await button(page, '保存').tap()
  await expect(button(page, '保存中...')).toBeVisible()
  await category.focus()
  await page.keyboard.type('推理')
  await expect(category).toHaveValue('悬疑')
  await service.release()
  await expect(page).toHaveURL(/templates\/templates/)
})

test('while the keyboard is open, the field that the user types in is not covered by the buttons', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/template-edit/template-edit?id=9')
  for (const field of [page.getByPlaceholder('请输入模板分类'), page.getByPlaceholder('字段名称').last()]) {
    await page.setViewportSize({ width: 360, height: 640 })
    await field.tap()
    // The keyboard leaves about 300 px of a small phone's window.
    await page.setViewportSize({ width: 360, height: 300 })
    await page.keyboard.type('灯')
    const buttons = (await button(page, '保存').boundingBox())!
    await expect
      .poll(async () => {
        const { y, height } = (await field.boundingBox())!
        return y + height
      })
      .toBeLessThanOrEqual(buttons.y)
  }
})
