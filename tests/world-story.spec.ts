import type { Page } from '@playwright/test'
import { button, expect, numeric, timeoutAfterSuccess, signIn, test, type Service, type User } from './scene'

const sheet = (page: Page, name: string) => page.getByRole('dialog', { name })
const tab = (page: Page, name: string) => page.getByRole('tab', { name })
const closeAlert = (page: Page) => button(page, '我知道了').tap()
const worldview = 'worldview.php'

async function openStory(page: Page, service: Service, id = 40, user?: User) {
  await signIn(page, service, user)
  await page.goto(`/story/${id}`)
  await expect(page.getByText('第1章', { exact: true })).toBeVisible()
}

test('a new chapter can only be created when the last one is finished, even if the page has not loaded all chapters', async ({
  page,
  service,
}) => {
  await openStory(page, service)
  await button(page, '+ 创建章节').tap()
  await expect(page.getByText('请先完成上一章的创作并保存后，再开启新的章节。')).toBeVisible()
  await closeAlert(page)
  expect(await service.requests(worldview, 'prepare_story_creation')).toEqual([])

  await service.setNextReply({
    file: worldview,
    action: 'get_story_chapters',
    status: 502,
    body: '<h1>…</h1>',
  })
  await button(page, '+ 创建章节').tap()
  await expect(page.getByText('章节加载失败，请检查网络后重试')).toBeVisible()
  await button(page, '重新加载').tap()
  await expect(page.getByText('请先完成上一章的创作并保存后，再开启新的章节。')).toBeVisible()
})

test('a reader can like, share and discuss a story, and no longer sees it once its author has made it private', async ({
  page,
  service,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await openStory(page, service, 42, '13900000000')
  await expect(page.getByRole('tab')).toHaveText(['章节', '角色', '关系网'])
  await expect(button(page, '+ 创建章节')).toBeHidden()

  // The like is saved, but the reply is lost.
  const like = page.getByRole('button', { name: '点赞' })
  await service.setNextReply({ file: worldview, action: 'toggle_story_like', lose: true })
  await like.tap()
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  await expect(like).toHaveText('95')
  for (const body of [{ msg: 'busy' }, '']) {
    await service.setNextReply({ file: worldview, action: 'toggle_story_favorite', status: 429, body })
    await page.getByRole('button', { name: '收藏' }).tap()
    await expect(page.getByText('操作太频繁，请 5 秒后再试')).toBeVisible()
    await closeAlert(page)
  }

  await button(page, '分享').tap()
  await button(page, '复制分享文案').tap()
  await closeAlert(page)
  expect((await page.evaluate(() => navigator.clipboard.readText())).split('\n\n')).toEqual([
    '📖 推荐一本超好看的故事给你',
    '《纸上城》',
    expect.stringMatching(/^✨ 点击查看：http.*\/story\/42$/),
    '来自「Quillmere」APP',
  ])

  await button(page, '评论').tap()
  await page.getByPlaceholder('写下你的评论...').fill('灯还亮着')
  await button(page, '发送').tap()
  await expect(page.getByText('评论发布成功')).toBeVisible()
  await closeAlert(page)
  await page.goBack()
  await expect(button(page, '评论')).toHaveText('1')

  await service.set('worldStories.42.title', '新的书名')
  await page.getByText('来自九州行旅图世界').tap()
  await expect(page.getByText('世界介绍')).toBeVisible()
  await service.setNextReply({ file: worldview, action: 'get_story_detail', drop: true })
  const asked = page.waitForEvent('requestfailed')
  await page.goBack()
  await asked
  await expect(page.getByRole('heading', { name: '纸上城', level: 1 })).toBeVisible()

  await page.getByText('来自九州行旅图世界').tap()
  await expect(page.getByText('世界介绍')).toBeVisible()
  const closed = { status: 403, body: { code: 403, msg: '作者已将故事设为私密' } }
  await service.setNextReply({ file: worldview, action: 'get_story_detail', ...closed })
  await page.goBack()
  await expect(page.getByText('访问受限')).toBeVisible()
  await expect(page.getByText('作者已将故事设为私密')).toBeVisible()
  await expect(page.getByRole('heading', { name: '纸上城', level: 1 })).toBeHidden()
})

test('a story can be read and shared before the service has recorded the visit and the share', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file: 'creation_center.php', action: 'record_history', held: true })
  await service.setNextReply({ file: worldview, action: 'record_story_share', held: true })
  await openStory(page, service, 42, '13900000000')
  await expect.poll(() => service.requests('creation_center.php', 'record_history')).toHaveLength(1)
  await button(page, '分享').tap()
  await expect.poll(() => service.requests(worldview, 'record_story_share')).toHaveLength(1)
  await button(page, '取消').tap()
  await expect(page.getByText('分享精彩故事')).toBeHidden()
})

test('a private story shows another message than one that failed to load', async ({ page, service }) => {
  await signIn(page, service, '13900000000')
  await page.goto('/story/43')
  await expect(page.getByText('访问受限')).toBeVisible()
  await expect(page.getByText('这个故事没有公开')).toBeVisible()

  for (const status of [502, 200]) {
    await service.setNextReply({ file: worldview, action: 'get_story_detail', status, body: '<h1>…</h1>' })
    await page.goto('/story/42')
    await expect(page.getByText('加载失败')).toBeVisible()
  }
  for (const status of [500, 200]) {
    const busy = { status, body: { code: 500, msg: '系统繁忙' } }
    await service.setNextReply({ file: worldview, action: 'get_story_detail', ...busy })
    await button(page, '重新加载').tap()
    await expect(page.getByText('系统繁忙')).toBeVisible()
  }
  for (const body of [null, { code: 200, data: [] }]) {
    await service.setNextReply({ file: worldview, action: 'get_story_detail', body })
    await button(page, '重新加载').tap()
    await expect(page.getByText('加载失败')).toBeVisible()
  }
  await service.set('worldStories.42.objectives.background', null)
  await button(page, '重新加载').tap()
  await expect(page.getByRole('heading', { name: '纸上城', level: 1 })).toBeVisible()
  await expect(page.getByText('暂无简介')).toBeVisible()
  await expect.poll(() => service.requests('creation_center.php', 'record_history')).toHaveLength(1)

  await page.goto('/#/pages/story-detail/story-detail')
  await expect(page.getByText('缺少故事ID').first()).toBeVisible()
  await closeAlert(page)
  await button(page, '返回').last().tap()
  await expect(page).not.toHaveURL(/story-detail/)
})

test('the list for choosing supporting characters shows only those of the selected tab, and closing the list keeps the choice', async ({
  page,
  service,
}) => {
  await openStory(page, service)
  await tab(page, '角色').tap()
  await service.setNextReply({ file: worldview, action: 'get_story_characters', held: true })
  await button(page, '编辑配角').tap()
  const editor = sheet(page, '编辑配角')
  await expect(editor.getByText('已选 3 个')).toBeVisible()
  const overtaken = page.waitForResponse(/source=world_main/)
  await tab(page, '共创角色').tap()
  const notes = editor.getByText('角色 · ')
  await expect(notes.first()).toHaveText(/^共创角色/)
  await service.release()
  await (await overtaken).finished()
  await expect(notes.filter({ hasNotText: '共创角色' })).toHaveCount(0)
  const reloaded = page.waitForRequest(/source=co_create/)
  await tab(page, '共创角色').tap()
  await reloaded
  await expect(editor.getByText('已选 3 个')).toBeVisible()

  await editor.getByRole('button', { name: '沈渡' }).tap()
  await page.goBack()
  await expect(editor).toBeHidden()
  await button(page, '编辑配角').tap()
  await expect(editor.getByText('已选 4 个')).toBeVisible()
  await service.setNextReply({ file: worldview, action: 'update_story_characters', lose: true })
  await button(page, '保存').tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  await closeAlert(page)
  await expect(editor).toBeHidden()
  await expect(page.getByRole('button', { name: '沈渡' })).toBeVisible()
  const [{ body }] = await service.requests(worldview, 'update_story_characters')
  expect(body).toMatchObject({
    main_character_ids: [13, 15].map(numeric),
    supporting_character_ids: [17, 19, 21, 1].map(numeric),
  })
})

async function openEditor(page: Page) {
  await button(page, '故事管理').tap()
  await button(page, '编辑故事属性').tap()
  await expect(sheet(page, '编辑故事属性')).toBeVisible()
}

test('a paid cover is kept until the user saves or removes it', async ({ page, service }) => {
  await openStory(page, service)
  const editor = sheet(page, '编辑故事属性')
  const previewLabel = editor.getByText('预览', { exact: true })
  await openEditor(page)
  await service.setNextReply({ file: worldview, action: 'regenerate_story_cover', ...timeoutAfterSuccess })
  await button(page, '重新生成封面').tap()
  await button(page, '确定').tap()
  await expect(page.getByText('没有收到答复，内容可能仍在生成')).toBeVisible()
  await closeAlert(page)
  await button(page, '重新生成封面').tap()
  await button(page, '仍要生成').tap()
  await button(page, '确定').tap()
  await button(page, '关闭预览').tap()
  await expect(previewLabel).toBeVisible()
  await page.mouse.click(200, 40)
  await expect(editor).toBeHidden()
  await openEditor(page)
  await expect(previewLabel).toBeVisible()
  await button(page, '重新生成封面').tap()
  await expect(page.getByText('新封面会替换已生成但尚未保存的封面')).toBeVisible()
  await button(page, '取消').last().tap()

  await button(page, '取消').tap()
  await expect(page.getByText('这张封面是付费生成的，移除后无法找回')).toBeVisible()
  await button(page, '移除').tap()
  await openEditor(page)
  await expect(previewLabel).toBeHidden()
  const title = editor.getByLabel('书名')
  await title.fill('血祭')
  await button(page, '保存').tap()
  await expect(page.getByText('书名或简介未通过审核：包含血腥暴力内容')).toBeVisible()
  await closeAlert(page)
  await title.fill('石榴落了')
  await button(page, '保存').tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  await closeAlert(page)
  await expect(page.getByRole('heading', { name: '石榴落了', level: 1 })).toBeVisible()
  const saved = (await service.requests(worldview, 'update_story_properties')).at(-1)!.body
  expect(saved).toMatchObject({ title: '石榴落了' })
  expect(saved).not.toHaveProperty('cover_image')

  // The new cover arrives while the user is on another page, and is still there after a restart.
  await openEditor(page)
  await service.setNextReply({ file: worldview, action: 'regenerate_story_cover', held: true })
  await button(page, '重新生成封面').tap()
  const drawn = page.waitForResponse(/regenerate_story_cover/)
  await button(page, '确定').tap()
  await expect(editor.getByText('生成中...')).toBeVisible()
  await page.goBack()
  await expect(editor).toBeHidden()
  await page.goBack()
  await expect(page).not.toHaveURL(/story/)
  await service.release()
  await drawn
  await page.waitForFunction(() =>
    Object.keys(localStorage).some((key) => key.startsWith('story_properties')),
  )
  await page.goto('/story/40')
  await openEditor(page)
  await expect(previewLabel).toBeVisible()
  await button(page, '保存').tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(await service.get('worldStories.40.cover_image')).toContain(encodeURIComponent('石榴落了·3'))
})

test.describe('on a small phone with the largest text', () => {
  test.use({ isMobile: true, viewport: { width: 320, height: 568 } })

  test('the names of the tabs of a story do not run into each other', async ({ page, service }) => {
    await openStory(page, service)
    // Android's web view enlarges all text in the same way.
    await page.addStyleTag({ content: 'html > body { -webkit-text-size-adjust: 150% !important }' })
    const lastTab = tab(page, '任务目标')
    await expect
      .poll(() => lastTab.evaluate(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth))
      .toBe(false)
  })
})
