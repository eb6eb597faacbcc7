import type { Page } from '@playwright/test'
import { expect, signIn, test } from './scene'

const idea = '渡口的守灯人每晚点亮一盏不属于任何船的灯。'
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const ideaField = (page: Page) => page.getByRole('textbox', { name: '创作思路' })
const titleField = (page: Page) => page.getByPlaceholder('请输入小说名称')
const drawer = (page: Page) => page.getByRole('dialog', { name: /创[建作]新小说/ })

/** A question's own button, which may also stand in the step beneath. */
const answer = (page: Page, title: string, name = '确认') =>
  page.getByRole('dialog').filter({ hasText: title }).getByRole('button', { name, exact: true }).tap()

async function openDrawer(page: Page) {
  await page.goto('/#/pages/novels/novels')
  await page.getByRole('button', { name: '新建' }).first().tap()
}

async function goToIdea(page: Page) {
  await page.getByRole('radio', { name: '长篇小说' }).tap()
  await button(page, '下一步').tap()
  await page.getByRole('radio', { name: '女频' }).tap()
  await button(page, '下一步').tap()
}

async function goToInfo(page: Page) {
  await goToIdea(page)
  await ideaField(page).fill(idea)
  await button(page, '确认并生成模板').tap()
  await answer(page, '确认创建')
  await button(page, '确认模板').tap()
}

test('a title without words to pay for it leads to the shop, and nothing written is lost', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openDrawer(page)
  await goToInfo(page)
  await titleField(page).fill('归舟')
  await page.getByPlaceholder('请输入您的笔名').fill('江心月')
  await service.next({
    file: 'novel.php',
    action: 'generate_title_stream',
    body: [{ error: '字数不足，请购买字包' }],
  })
  await button(page, '✨ AI帮我取名').tap()
  await answer(page, '确认生成')
  await expect(page.getByRole('dialog', { name: '字包余额不足' })).toHaveCount(1)
  await expect(drawer(page)).toBeHidden()
  await answer(page, '字包余额不足', '去开通')
  await expect(page).toHaveURL(/#\/pages\/vip\/vip$/)

  await page.getByRole('button', { name: '创作中心' }).tap()
  await page.getByRole('button', { name: '新建' }).first().tap()
  await expect(titleField(page)).toHaveValue('归舟')
  await button(page, '上一步').tap()
  await expect(page.getByText('模板设定')).toBeVisible()
})

test('what a closed drawer still waits for never reaches the next one', async ({ page, service }) => {
  await signIn(page, service)
  await openDrawer(page)
  await goToIdea(page)
  await ideaField(page).fill(idea)
  await service.next({ file: 'novel.php', action: 'auto_select_template_stream', delay: 1500 })
  await button(page, '确认并生成模板').tap()
  await answer(page, '确认创建')
  await expect(page.getByText('AI正在分析您的创作思路')).toBeVisible()
  const template = page.waitForResponse(/auto_select_template_stream/)
  await button(page, '关闭').tap()
  await expect(drawer(page)).toBeHidden()

  await page.getByRole('button', { name: '新建' }).first().tap()
  await goToIdea(page)
  await expect(ideaField(page)).toHaveValue('')
  await ideaField(page).fill('另一个故事')
  await (await template).finished()
  await button(page, '已有作品点击直接填写模板').tap()
  await page.goBack()
  await service.next({
    file: 'novel.php',
    action: 'auto_select_template_stream',
    body: [{ error: '内容违规' }],
  })
  await button(page, '确认并生成模板').tap()
  await answer(page, '确认创建')
  await expect(page.getByText('内容违规')).toBeVisible()
  await expect(page.getByText('当前选择')).toBeHidden()
})

test('Back closes what lies on top, and asks before an idea would be lost', async ({ page, service }) => {
  await signIn(page, service)
  await openDrawer(page)
  await goToIdea(page)
  await ideaField(page).fill('ab')
  await button(page, '确认并生成模板').tap()
  await expect(page.getByText('请填写创作思路')).toBeVisible()
  await ideaField(page).fill(idea)

  await button(page, '已有作品点击直接填写模板').tap()
  const picker = page.getByRole('dialog', { name: '选择模板' })
  await expect(picker).toBeVisible()
  await page.goBack()
  await expect(picker).toBeHidden()

  await page.goBack()
  await answer(page, '已填写的内容不会保留', '继续创作')
  await expect(ideaField(page)).toHaveValue(idea)
  await page.touchscreen.tap(200, 20)
  await answer(page, '已填写的内容不会保留', '关闭')
  await expect(drawer(page)).toBeHidden()
  await expect(page).toHaveURL(/#\/pages\/novels\/novels$/)
})

test('a template filled in by hand begins with empty fields', async ({ page, service }) => {
  await signIn(page, service)
  await openDrawer(page)
  await goToIdea(page)
  await ideaField(page).fill(idea)
  await button(page, '已有作品点击直接填写模板').tap()
  const picker = page.getByRole('dialog', { name: '选择模板' })
  await picker.getByRole('tab', { name: '自定义模板' }).tap()
  await picker.getByText('请选择自定义模板分类').tap()
  await picker.getByRole('option', { name: '悬疑' }).tap()
  await picker.getByRole('radio', { name: '我的悬疑骨架' }).tap()
  await picker.getByRole('button', { name: '确认' }).tap()
  await expect(picker).toBeHidden()
  await expect(page.getByPlaceholder('请输入第一具尸体')).toHaveValue('')
  await expect(drawer(page).getByText('悬疑·自用')).toBeVisible()
})
