import type { Page } from '@playwright/test'
import { answerDialog, idea, titleField } from './creation'
import { button, expect, signIn, test } from './scene'

const ideaField = (page: Page) => page.getByRole('textbox', { name: '描述您的创作想法' })

async function writeIdea(page: Page) {
  await page.goto('/novel/create')
  await page.getByRole('radio', { name: '长篇小说' }).tap()
  await button(page, '下一步').tap()
  await expect(page.getByRole('radio', { name: '男频' })).toBeChecked()
  await button(page, '下一步').tap()
  await ideaField(page).fill(idea)
}

async function goToInfo(page: Page) {
  await writeIdea(page)
  await button(page, '确认并生成模板').tap()
  await answerDialog(page, '创建小说将消耗500字符', '确定')
  await button(page, '确认模板').tap()
}

async function nameNovel(page: Page) {
  await page.getByPlaceholder('请输入您的笔名').fill('江心月')
  await titleField(page).fill('渡口的灯')
  await button(page, '下一步').tap()
}

async function goToCover(page: Page) {
  await goToInfo(page)
  await nameNovel(page)
}

const picture = (page: Page) =>
  page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1200, height: 1600 })
    return canvas.toDataURL('image/png').split(',')[1]!
  })

test('an uploaded cover stays if uploading another one fails', async ({ page, service }) => {
  await signIn(page, service)
  await goToCover(page)
  await page.getByRole('radio', { name: '上传图片' }).tap()
  await expect(button(page, '确认使用此封面')).toBeDisabled()
  const chooser = page.waitForEvent('filechooser')
  await button(page, '📷 点击上传图片').tap()
  const buffer = Buffer.from(await picture(page), 'base64')
  await (await chooser).setFiles({ name: 'picture.png', mimeType: 'image/png', buffer })
  await service.setNextReply({ file: 'generate_cover.php', action: 'upload_crop', drop: true })
  await button(page, '确认裁剪并上传').tap()
  await expect(page.getByText('上传失败，请重试')).toBeVisible()
  await button(page, '确认裁剪并上传').tap()
  await expect(page.getByRole('dialog')).toBeHidden()

  // If another upload fails, the previous cover stays.
  await button(page, '裁剪完成').tap()
  await service.setNextReply({
    file: 'generate_cover.php',
    action: 'upload_crop',
    body: { code: 500, msg: '太忙' },
  })
  await button(page, '确认裁剪并上传').tap()
  await expect(page.getByText('太忙')).toBeVisible()
  await button(page, '取消').tap()
  await button(page, '确认使用此封面').tap()
  await button(page, '返回修改').tap()
  await button(page, '确认使用此封面').tap()
  await expect(page.getByAltText('封面')).toBeVisible()

  const covers = await service.requests('generate_cover.php')
  expect(covers.map(({ url }) => /action=(\w+)/.exec(url)?.[1])).toEqual(Array(3).fill('upload_crop'))
  expect(covers[1]!.body.image.name).toBe('picture.png')
  // At first the crop box is in the middle, and half as wide as the picture.
  expect(JSON.parse(covers[1]!.body.cropRect)).toEqual({ x: 300, y: 400, width: 600, height: 800 })
})

test('a novel is created once although the reply is lost, and then opens with its outline', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await goToCover(page)
  await page.getByRole('radio', { name: '系统封面' }).tap()
  await button(page, '生成系统封面').tap()
  await service.setNextReply({ file: 'novel.php', action: 'create', lose: true })
  await button(page, '完成创建').tap()
  await expect(page.getByText('您的作品《渡口的灯》已创建完成')).toBeVisible()

  const created = await service.requests('novel.php', 'create')
  expect(created).toHaveLength(1)
  expect(created[0]!.body).toMatchObject({
    title: '渡口的灯',
    gender: 'male',
    subCategory: expect.stringMatching(/./),
    cover_image: expect.stringMatching(/^\/uploads\//),
  })

  await button(page, '立即创建大纲').tap()
  await expect(page).toHaveURL(/novel-detail\?id=\d+&tab=outline$/)
  await page.goBack()
  await expect(page).toHaveURL(/#\/pages\/index\/index$/)
  await page.goto('/novel/create')
  await expect(page.getByText('选择创作类型')).toBeVisible()
})

test('the draft of a novel survives a visit to the 会员 page and a restart of the app, until the user discards it', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await goToInfo(page)
  await page.getByPlaceholder('请输入您的笔名').fill('江心月')
  await service.setNextReply({
    file: 'novel.php',
    action: 'generate_title_stream',
    body: [{ error: '字数不足，请购买字包' }],
  })
  await button(page, '✨ AI帮我取名').tap()
  await answerDialog(page, '生成小说名称将消耗20字包', '确定')
  await expect(page.getByText('字数不足，正在跳转到VIP中心...')).toBeVisible()
  await expect(page).toHaveURL(/#\/pages\/vip\/vip$/)

  await page.goto('/novel/create')
  await expect(page.getByPlaceholder('请输入您的笔名')).toHaveValue('江心月')
  await button(page, '上一步').tap()
  await expect(page.getByText('模板设定')).toBeVisible()

  await button(page, '重新开始').tap()
  await answerDialog(page, '已填写的内容不会保留', '重新开始')
  await expect(page.getByText('选择创作类型')).toBeVisible()
  await page.reload()
  await expect(page.getByText('选择创作类型')).toBeVisible()
})

test('a novel without a template can get a free cover, but no paid one', async ({ page, service }) => {
  await signIn(page, service)
  await writeIdea(page)
  await button(page, '已有作品点击直接填写模板').tap()
  await button(page, '确认模板').tap()
  await nameNovel(page)
  await button(page, '开始生成精美封面').tap()
  await expect(page.getByText('请先选择模板')).toBeVisible()
  // The app has not asked the user to pay. Otherwise its dialog would cover this option, and the tap would fail.
  await page.getByRole('radio', { name: '系统封面' }).tap()
  await button(page, '生成系统封面').tap()
  await button(page, '完成创建').tap()
  await expect(page.getByText('请填写所有必填项')).toBeVisible()
})

test('a paid cover still arrives if the user leaves the page meanwhile', async ({ page, service }) => {
  await signIn(page, service)
  await goToCover(page)
  await service.setNextReply({ file: 'generate_cover.php', action: 'ai_generate', held: true })
  await button(page, '开始生成精美封面').tap()
  const drawn = page.waitForResponse(/ai_generate/)
  await answerDialog(page, 'AI生成封面将消耗10000字包', '确定')
  await expect(page.getByText('AI 正在为您绘制封面')).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL(/#\/pages\/index\/index$/)
  await service.release()
  await (await drawn).finished()
  await page.evaluate(() => (location.hash = '/novel/create'))
  await expect(page.getByAltText('封面')).toBeVisible()
  await expect(button(page, '完成创建')).toBeVisible()
})
