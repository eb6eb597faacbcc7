import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { answerDialog } from './creation'
import { draw } from './picture'
import { button, expect, signIn, test } from './scene'
import { setAppVisible } from './show-app'

const cover = (page: Page) => page.getByRole('dialog', { name: '作品信息' }).locator('img')
const title = (page: Page) => page.getByPlaceholder('请输入书名')

const text = (page: Page) => page.getByRole('textbox', { name: '短篇正文' })

test.beforeEach(async ({ page, service }) => {
  await signIn(page, service)
  await page.goto('/#/pages/short-story/short-story?id=3')
  await button(page, '查看信息').tap()
})

test('edited story information is kept after a refusal and a restart, until it is saved', async ({
  page,
  service,
}) => {
  await title(page).fill('第八张船票')
  await page.getByPlaceholder('请输入目标字数').fill('')
  await page.getByRole('tab', { name: '大纲' }).tap()
  await page.getByPlaceholder('请输入故事主要情节').fill('多出来的乘客没有影子。')
  const refusal = { code: 400, msg: '书名包含敏感词' }
  await service.setNextReply({ file: 'novel.php', action: 'update_short_story', body: refusal })
  await button(page, '保存修改').tap()
  await expect(page.getByText(refusal.msg)).toBeVisible()

  await page.reload()
  await button(page, '查看信息').tap()
  await expect(page.getByText('上次的修改还没有保存')).toBeVisible()
  await expect(title(page)).toHaveValue('第八张船票')
  await button(page, '保存修改').tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(page.getByRole('heading', { name: '第八张船票' })).toBeVisible()
  const [, sent] = await service.requests('novel.php', 'update_short_story')
  expect(sent!.body).toMatchObject({
    novel_id: '3',
    title: '第八张船票',
    author_name: '沈听澜',
    target_words: '',
    main_plot: '多出来的乘客没有影子。',
    actual_word_count: 0,
  })
})

test('a field to which the user gives its old value back during a save keeps it', async ({
  page,
  service,
}) => {
  const category = page.getByPlaceholder('请输入分类')
  await category.fill('言情')
  await service.setNextReply({ file: 'novel.php', action: 'update_short_story', held: true })
  await button(page, '保存修改').tap()
  await category.fill('悬疑')
  await service.release()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(category).toHaveValue('悬疑')
})

test('the user adds a character, sets the chapter in which it leaves the story, and deletes it', async ({
  page,
  service,
}) => {
  const sent = async (action: string) => (await service.requests('character.php', action)).at(-1)?.body
  const save = page.getByRole('dialog', { name: /^(新增|编辑)角色$/ }).getByRole('button', { name: '保存' })
  await page.getByRole('tab', { name: '角色', exact: true }).tap()
  await button(page, '+ 新增主角').tap()
  await expect(page.getByText('退场章节')).toBeHidden()
  await page.getByPlaceholder('请输入角色名称').fill('  ')
  await save.tap()
  await expect(page.getByText('请输入角色名称')).toBeVisible()
  await page.getByPlaceholder('请输入角色名称').fill('守夜人')
  await service.setNextReply({ file: 'character.php', action: 'create', lose: true })
  await save.tap()
  await expect(page.getByText('创建成功')).toBeVisible()
  expect(await service.requests('character.php', 'create')).toHaveLength(1)
  expect(await sent('create')).toMatchObject({ name: '守夜人', type: 'protagonist', exit_chapter: null })

  await page.getByRole('button', { name: /^守夜人/ }).tap()
  await page.getByPlaceholder('输入退场章节号').fill('7')
  await save.tap()
  await expect(page.getByText('更新成功')).toBeVisible()
  expect(await sent('update_character')).toMatchObject({ name: '守夜人', exit_chapter: 7 })

  for (const name of ['守夜人', '阿满']) {
    await button(page, `删除${name}`).tap()
    await answerDialog(page, `确定要删除角色"${name}"吗？`, '确认删除')
    await expect(button(page, `删除${name}`)).toBeHidden()
  }
  await expect(page.getByText('暂无主角')).toBeVisible()
})

test('characters that failed to load can be retried', async ({ page, service }) => {
  await service.setNextReply({ file: 'novel.php', action: 'get_characters', drop: true })
  await page.reload()
  await expect(page.getByText('加载角色失败')).toBeVisible()
  await button(page, '查看信息').tap()
  await page.getByRole('tab', { name: '角色', exact: true }).tap()
  await button(page, '重新加载').tap()
  await expect(page.getByText('船长').first()).toBeVisible()
})

test('a new cover shows the unsaved title, and this title and the unsaved text stay in their fields', async ({
  page,
  service,
}) => {
  await button(page, '关闭').tap()
  await text(page).fill('船到江心。')
  await button(page, '查看信息').tap()
  await title(page).fill('第八张船票')
  const oldCover = await cover(page).getAttribute('src')
  await button(page, '修改封面').tap()
  for (const [refusal, text] of [
    [{ body: { code: 4003 } }, '包含敏感信息，请检查修改后重新提交'],
    [{ status: 402, body: { code: 402, msg: '字数不足，请购买字包' } }, '字数不足，请购买字包'],
  ] as const) {
    await service.setNextReply({ file: 'generate_cover.php', ...refusal })
    await button(page, '开始生成').tap()
    await answerDialog(page, '智能生成封面将消耗10000字包，确定继续吗？', '确定')
    await expect(page.getByText(text)).toBeVisible()
  }
  await page.getByRole('radio', { name: '系统封面' }).tap()
  await button(page, '开始生成').tap()
  await button(page, '确认使用').tap()
  await expect(page.getByText('封面修改成功')).toBeVisible()
  await expect(cover(page)).not.toHaveAttribute('src', oldCover!)
  for (const { body } of await service.requests('generate_cover.php')) expect(body.title).toBe('第八张船票')
  await expect(title(page)).toHaveValue('第八张船票')
  await expect(page.getByRole('dialog', { name: '修改封面' })).toBeHidden()
  await button(page, '关闭').tap()
  await expect(text(page)).toHaveValue('船到江心。')
  await button(page, '返回').tap()
  await button(page, '继续编辑').tap()

  await button(page, '查看信息').tap()
  await button(page, '修改封面').tap()
  await page.getByRole('radio', { name: '上传图片' }).tap()
  const buffer = await draw(page, { width: 900, height: 700 })
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('点击选择图片').tap()
  await (await chooser).setFiles({ name: 'picture.jpg', mimeType: 'image/jpeg', buffer })
  await button(page, '确认使用').tap()
  await expect(page.getByText('封面修改成功').last()).toBeVisible()
  await expect.poll(async () => (await service.requests('novel.php', 'update_cover')).length).toBe(2)
  const [, sent] = await service.requests('novel.php', 'update_cover')
  expect(sent!.body.cover_image).toMatchObject({ type: 'image/jpeg', width: 900, height: 700 })
})

test('a new cover is shown at once, and stays if an older reply with the old cover arrives later', async ({
  page,
  service,
}) => {
  await title(page).fill('第八张船票')
  const oldCover = await cover(page).getAttribute('src')
  await button(page, '修改封面').tap()
  await page.getByRole('radio', { name: '系统封面' }).tap()
  await button(page, '开始生成').tap()
  await button(page, '确认使用').tap({ trial: true })
  // The text has changed as well, so that the app shows a question as soon as it has read the older reply.
  await service.set('novels.3.content', '在平板上写的。')
  const body = { code: 200, data: await service.get('novels.3') }
  await service.setNextReply({ file: 'novel.php', action: 'detail', held: true, body })
  for (const shown of [false, true]) await setAppVisible(page, shown)
  await button(page, '确认使用').tap()
  await expect(cover(page)).not.toHaveAttribute('src', oldCover!)
  await service.release()
  await expect(page.getByText('云端有更新的正文')).toBeVisible()
  await expect(cover(page)).not.toHaveAttribute('src', oldCover!)
})

test('a story can be downloaded as a text file, with its unsaved changes', async ({ page, service }) => {
  await service.set('novels.3.title', 'a/b:c')
  await page.reload()
  await text(page).fill(' 船到江心。\n')
  const file = page.waitForEvent('download')
  await button(page, '下载正文').tap()
  await expect(page.getByText('下载成功')).toBeVisible()
  expect((await file).suggestedFilename()).toMatch(/^\d+_a_b_c\.txt$/)
  expect(await readFile(await (await file).path(), 'utf8')).toBe('a/b:c\n\n 船到江心。\n')
  await text(page).fill(' \n')
  await button(page, '下载正文').tap()
  await expect(page.getByText('暂无内容可下载')).toBeVisible()
})
