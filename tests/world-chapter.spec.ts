import type { Page } from '@playwright/test'
import {
  button,
  expireLogin,
  expect,
  timeoutAfterSuccess,
  signIn,
  tap,
  test,
  type NextReply,
  type Service,
} from './scene'
import { setAppVisible } from './show-app'

const file = 'worldview.php'
const stream = { file, action: 'generate_chapter_content_stream' }
/** The ids of three chapters of story 40: the second is published, the sixth has a text, the last one is empty. */
const second = 570
const sixth = 574
const blank = 593

const editor = (page: Page) => page.getByRole('textbox', { name: '章节正文' })
const dialog = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true })
const counter = (page: Page) => page.getByText('本章字数：')

async function closeMessage(page: Page, text: string) {
  await expect(dialog(page, '提示')).toContainText(text)
  await tap(page, '我知道了')
  await expect(dialog(page, '提示')).toBeHidden()
}

async function openChapter(page: Page, service: Service, id = sixth) {
  await signIn(page, service)
  await service.set('stream.pause', 1)
  await page.goto(`/world-story-chapter/${id}`)
  await expect(counter(page)).toBeVisible()
}

/** Opens the chapter from the story's page, so that the back button leads there. */
async function openFromStory(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/story/40')
  await page.getByText('第6章', { exact: true }).tap()
  await expect(editor(page)).toBeVisible()
}

async function write(page: Page, text: string) {
  await editor(page).press('Control+End')
  await page.keyboard.insertText(text)
}

const sent = async (service: Service, action: string) =>
  (await service.requests(file, action)).map(({ body }) => body)

test('AI writes a chapter, the user pays for its length, and it is saved with AI notes on its plot and characters', async ({
  page,
  service,
}) => {
  await openChapter(page, service, blank)
  await service.set('stream.pause', 40)
  const balance = await service.get('users.1.word_count')
  await tap(page, '生成章节正文', '跳过')
  await expect(dialog(page, '开始生成章节')).toContainText('3000 字')
  await tap(page, '确认生成')
  await expect(page.getByText('生成期间请勿切换应用或息屏')).toBeVisible()
  await expect(page.locator('#stream-content')).toHaveText(/^\S/, { useInnerText: true })
  await service.set('stream.pause', 1000)
  await tap(page, '保存')
  await closeMessage(page, '正文还在生成，请稍候再保存')
  await tap(page, '历史', '恢复')
  await closeMessage(page, '正文还在生成，请稍候再恢复')
  await tap(page, '关闭')
  await service.set('stream.pause', 0)
  const panel = dialog(page, '章节情报')
  await expect(panel).toContainText('找到灯册的下落')
  const spent = balance - (await service.get('users.1.word_count'))
  await expect(panel).toContainText(`共消耗 ${spent} 字`)
  await expect(counter(page)).toContainText(`${spent} 字`)

  await tap(page, '关闭', '保存', '确认保存')
  await closeMessage(page, '保存成功')
  const [{ content, intelligence }] = await sent(service, 'save_chapter_content')
  expect(content).toBe(await editor(page).inputValue())
  expect(intelligence.character_new_memories[0]).toMatchObject({ name: '苏锦', portrait_url: /drawn/ })
})

test('if the credits for a generated chapter cannot be reserved, the old text comes back, and the user can buy credits', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  const old = await editor(page).inputValue()
  const refuse = async (body: object, text: string) => {
    await service.setNextReply({ file, action: 'pre_deduct_chapter_words', body })
    await tap(page, '重生成', '跳过', '确认生成')
    await expect(dialog(page, '提示')).toContainText(text)
    await expect(editor(page)).toHaveValue(old)
    await expect(button(page, '情报')).toBeVisible()
    await tap(page, '我知道了')
  }
  await tap(page, '重生成', '跳过')
  await expect(button(page, '确认生成')).toBeVisible()
  await page.context().setOffline(true)
  await tap(page, '确认生成')
  await closeMessage(page, '您的网络遇到问题，请刷新后重试')
  await page.context().setOffline(false)
  await refuse({ code: 403, msg: '这一章正在审核' }, '这一章正在审核')
  await refuse({ code: 402 }, '字包不足，请先充值字包')
  await expect(page).toHaveURL(/pages\/vip\/vip/)
  await page.goto(`/world-story-chapter/${sixth}`)
  await expect(editor(page)).toHaveValue(old)
  expect(await service.requests(file, stream.action)).toEqual([])
})

test('after an interrupted generation the partial text stays, and the old one is in the history', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  const old = await editor(page).inputValue()
  const run = async (reply: Partial<NextReply>, text: string) => {
    await service.setNextReply({ ...stream, ...reply })
    await tap(page, '跳过', '确认生成')
    await closeMessage(page, text)
  }
  await tap(page, '重生成')
  // The stream ends normally, but without its last event. The message mentions the history only once.
  await run({ body: [] }, '可在正文历史中查看，多次失败请联系运营老师。我知道了')
  await tap(page, '重生成', '仍要生成')
  await run({ cut: 2 }, '写好的正文会出现在“历史”中')
  await expect(editor(page)).toHaveValue(old)
  await expect(button(page, '情报')).toBeVisible()

  const piece = { type: 'content', content: '\n\n\u3000潮水退了。', word_count: 5 }
  await tap(page, '重生成')
  await expect(page.getByText('再次生成会另外扣费')).toBeVisible()
  await tap(page, '仍要生成')
  await run({ body: [piece, { type: 'error', message: '模型超时' }] }, '模型超时')
  await expect(editor(page)).toHaveValue('潮水退了。')
  await expect(button(page, '情报')).toBeHidden()
  await tap(page, '历史', '换回此正文')
  await expect(editor(page)).toHaveValue(old)
  await expect(button(page, '情报')).toBeVisible()

  // The service has finished the first text, although its stream was cut off.
  await tap(page, '历史')
  await expect(page.getByText('第 3 版')).toBeVisible()
  await service.setNextReply({
    file,
    action: 'restore_chapter_history',
    body: { data: { content: '灯还亮着。' } },
  })
  await button(page, '恢复').first().tap()
  await closeMessage(page, '恢复成功')
  await expect(editor(page)).toHaveValue('灯还亮着。')
})

test('a user who leaves while the credits for a generated chapter are being reserved finds the new text in the history', async ({
  page,
  service,
}) => {
  await openFromStory(page, service)
  await service.set('stream.pause', 0)
  await service.setNextReply({ file, action: 'pre_deduct_chapter_words', held: true })
  await tap(page, '重生成', '跳过', '确认生成', '返回')
  // Wait until the page has closed, and only then let AI write. If the text arrived while the page was still open, it
  // would be offered as an unsaved draft.
  await expect(page.locator('[data-page$="world-story-chapter"]')).toHaveCount(0)
  await service.release()
  await expect.poll(() => sent(service, stream.action)).toHaveLength(1)
  await page.getByText('第6章', { exact: true }).tap()
  await tap(page, '历史')
  await expect(page.getByText('第 3 版')).toBeVisible()
})

test('the open history of a world chapter is updated until AI has finished or given up all versions', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await openChapter(page, service)
  const versions: Record<string, any> = await service.get('generations')
  const [older, newer] = Object.values(versions).filter(({ scope }) => scope === `world:${sixth}`)
  await service.set(`generations.${older.id}.status`, 'interrupted')
  await service.set(`generations.${newer.id}.status`, 'generating')
  await tap(page, '历史')
  await expect(page.getByText('失败', { exact: true })).toBeVisible()
  await expect(page.getByText('生成中', { exact: true })).toBeVisible()
  await service.set(`generations.${newer.id}.status`, 'completed')
  await page.clock.fastForward('00:05')
  await expect(page.getByText('生成中', { exact: true })).toBeHidden()
  const requests = await sent(service, 'get_chapter_history_list')
  await page.clock.runFor('00:20')
  expect(await sent(service, 'get_chapter_history_list')).toHaveLength(requests.length)
})

test('a chapter that failed to load can be retried, and is locked once it was submitted for review with its comic', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const refusal = { success: false, message: '系统维护中' }
  await service.setNextReply({ file, action: 'get_chapter_detail', body: refusal })
  await page.goto(`/world-story-chapter/${sixth}`)
  await expect(page.getByText('系统维护中')).toBeVisible()
  const nothing = { code: 200, msg: '获取成功', data: [] }
  await service.setNextReply({ file, action: 'get_chapter_detail', body: nothing })
  await tap(page, '重新加载')
  await expect(page.getByText('加载章节失败')).toBeVisible()
  await tap(page, '重新加载', '漫画编辑器')
  await expect(page).toHaveURL(/comic-editor/)
  await service.set(`worldChapters.${sixth}.audit_status`, 'pending')
  await page.goBack()
  await expect(page.getByText('已锁定编辑、生成和版本切换')).toBeVisible()
})

/** Changes the chapter as another device of the user would do, while the app is in the background. */
async function changeOnOtherDevice(page: Page, service: Service, changes: object) {
  await setAppVisible(page, false)
  for (const [path, value] of Object.entries(changes)) await service.set(path, value)
  await setAppVisible(page, true)
}

test('a text that was saved on another device is only offered on the page of its chapter, and AI need not read it again', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await service.setNextReply({ file, action: 'get_chapter_detail', held: true })
  await changeOnOtherDevice(page, service, { [`worldChapterTexts.${sixth}.content_text`]: '在平板上写的。' })
  await tap(page, '漫画编辑器')
  await expect(page).toHaveURL(/comic-editor/)
  const lateReply = page.waitForResponse(/get_chapter_detail/)
  await service.release()
  await lateReply
  await page.goBack()
  await expect(page).toHaveURL(/world-story-chapter/)
  await tap(page, '显示')
  await expect(editor(page)).toHaveValue('在平板上写的。')
  await expect(button(page, '同步')).toBeHidden()
})

test('a text that was saved and submitted for review on another device is not offered, because the chapter can no longer be saved', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await changeOnOtherDevice(page, service, {
    [`worldChapterTexts.${sixth}.content_text`]: '在平板上写的。',
    [`worldChapters.${sixth}.audit_status`]: 'pending',
  })
  await expect(page.getByText('已锁定编辑、生成和版本切换')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a text that the user had not saved before submitting the comic of its chapter for review can still be copied, even after a restart', async ({
  page,
  service,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await openChapter(page, service)
  await write(page, '船没有等他。')
  await tap(page, '漫画编辑器')
  await expect(page.getByText('漫画只使用已保存的正文，请先保存')).toBeVisible()
  await expect(page).toHaveURL(/comic-editor/)
  await service.set(`worldChapters.${sixth}.audit_status`, 'pending')
  await page.goBack()
  await expect(dialog(page, '提示')).toContainText('未保存的修改不能再保存')
  await tap(page, '复制')
  await closeMessage(page, '已复制到剪贴板')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(/船没有等他。$/)

  for (const answer of ['取消', '恢复']) {
    await page.reload()
    await expect(dialog(page, '提示')).toContainText('上次未保存的内容不能再保存')
    await tap(page, answer)
  }
  await expect(editor(page)).toHaveValue(/船没有等他。$/)
  await expect(editor(page)).not.toBeEditable()
})

test('if a chapter is locked while AI is writing it, the user can copy the whole text as soon as it is finished', async ({
  page,
  service,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await openChapter(page, service)
  await service.set('stream.pause', 40)
  await tap(page, '重生成', '跳过', '确认生成')
  await expect(page.locator('#stream-content')).toHaveText(/^\S/, { useInnerText: true })
  await service.set('stream.pause', 1000)
  await tap(page, '漫画编辑器')
  await expect(page).toHaveURL(/comic-editor/)
  await service.set(`worldChapters.${sixth}.audit_status`, 'pending')
  await page.goBack()
  await expect(page.getByText('已锁定编辑、生成和版本切换')).toBeVisible()
  await expect(dialog(page, '提示')).toBeHidden()
  await service.set('stream.pause', 0)
  await expect(dialog(page, '提示')).toContainText('未保存的修改不能再保存')
  await tap(page, '复制')
  await closeMessage(page, '已复制到剪贴板')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(await editor(page).inputValue())
})

test('if the length of a chapter has changed, AI can update its notes on plot and characters, which are saved with the text', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await editor(page).press('Control+Home')
  await page.keyboard.press('Delete')
  await page.keyboard.insertText('新')
  await expect(button(page, '同步')).toBeHidden()
  await write(page, '完')
  const sync = { file, action: 'sync_chapter_intelligence' }
  for (const refusal of [{ body: { code: 500 } }, { status: 500, body: { code: 500 } }]) {
    await service.setNextReply({ ...sync, ...refusal })
    await tap(page, '同步', '确认消耗')
    await closeMessage(page, '同步进展失败，请稍后重试')
  }
  await tap(page, '同步', '确认消耗')
  await closeMessage(page, '同步进展完成，点击保存后将更新本章情报与记忆')
  const panel = dialog(page, '章节情报')
  await expect(panel).toContainText('改写后的第6章')
  await tap(page, '关闭', '保存')
  await expect(dialog(page, '确认保存章节？')).toContainText('检测到您已通过「同步进展」')
  await tap(page, '确认保存')
  await closeMessage(page, '保存成功')
  await page.reload()
  await tap(page, '情报')
  await expect(panel).toContainText('改写后的第6章')
})

test('if the service sends a chapter without its characters, the AI notes about them still get their pictures from the story', async ({
  page,
  service,
}) => {
  await page.route(/get_chapter_detail/, async (route) => {
    const response = await route.fetch()
    const { data } = await response.json()
    await route.fulfill({ response, json: { code: 200, data: { ...data, appearing_characters: [] } } })
  })
  const story = page.waitForResponse(/get_story_detail/)
  await openChapter(page, service)
  await story
  await tap(page, '保存', '确认保存')
  await closeMessage(page, '保存成功')
  const [{ intelligence }] = await sent(service, 'save_chapter_content')
  expect(intelligence.character_new_memories[0].portrait_url).toBeTruthy()
})

test('if the reply with updated AI notes on a chapter is lost and the history fails to load, the user can later restore the new notes from the history', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await write(page, '完')
  // Offline no request leaves the phone, so the message must not speak of charged credits.
  await page.context().setOffline(true)
  await tap(page, '同步', '确认消耗')
  await expect(dialog(page, '提示')).not.toContainText('字包')
  await closeMessage(page, '您的网络遇到问题')
  await page.context().setOffline(false)

  await service.setNextReply({ file, action: 'sync_chapter_intelligence', lose: true })
  await service.setNextReply({ file, action: 'get_chapter_history_list', drop: true })
  await tap(page, '同步', '确认消耗')
  await closeMessage(page, '可在“历史”中恢复刚才的版本')
  await tap(page, '历史')
  await button(page, '恢复').first().tap()
  await closeMessage(page, '恢复成功')
  await tap(page, '情报')
  await expect(dialog(page, '章节情报')).toContainText('改写后的第6章')
})

test('if the reply with updated AI notes on a chapter is lost, the app finds them in the history without a second request', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  const sync = { file, action: 'sync_chapter_intelligence' }
  await service.setNextReply({ ...sync, ...timeoutAfterSuccess })
  await write(page, '完')
  await tap(page, '同步', '确认消耗')
  await closeMessage(page, '同步进展完成，点击保存后将更新本章情报与记忆')
  await expect(dialog(page, '章节情报')).toContainText('改写后的第6章')
  expect(await sent(service, sync.action)).toHaveLength(1)
})

test('text that is typed during a slow save can be restored when the chapter opens again', async ({
  page,
  service,
}) => {
  await openFromStory(page, service)
  await write(page, '第一句。')
  await service.setNextReply({ file, action: 'save_chapter_content', held: true })
  await tap(page, '保存', '确认保存', '取消')
  await write(page, '第二句。')
  await service.release()
  await closeMessage(page, '保存成功')
  await expect(button(page, '同步')).toBeVisible()
  const typed = await editor(page).inputValue()
  expect(typed).toMatch(/第一句。第二句。$/)
  expect(await service.get(`worldChapterTexts.${sixth}.content_text`)).toMatch(/第一句。$/)

  await tap(page, '返回')
  await page.getByText('第6章', { exact: true }).tap()
  await tap(page, '恢复')
  await expect(editor(page)).toHaveValue(typed)

  // A user who leaves the login page without signing in still has the text.
  await expireLogin(page, service)
  await tap(page, '历史')
  await expect(page).toHaveURL(/login/)
  await page.goBack()
  await tap(page, '关闭', '复制正文', '我知道了')
  await expect(editor(page)).toHaveValue(typed)
})

test('a new chapter title is checked before it is saved, and the user has to wait before the next check', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  const title = page.getByPlaceholder('请输入章节标题')
  const save = button(dialog(page, '编辑章节标题'), '保存')
  await tap(page, '编辑章节标题')
  await title.fill('血祭之夜')
  const now = Date.now()
  await page.clock.setFixedTime(now)
  await save.tap()
  await expect(page.getByRole('alert')).toContainText('包含血腥暴力内容')
  await title.fill(' 第八盏灯 ')
  await save.tap()
  await closeMessage(page, '操作太频繁，请')
  await page.clock.setFixedTime(now + 6000)
  await service.setNextReply({ file, action: 'save_chapter_content', body: { code: 500, msg: '服务繁忙' } })
  await save.tap()
  await closeMessage(page, '服务繁忙')
  await page.clock.setFixedTime(now + 12_000)
  await save.tap()
  await closeMessage(page, '标题已更新')
  await expect(page.getByRole('heading', { name: '第6章 第八盏灯' })).toBeVisible()
  expect((await sent(service, 'save_chapter_content')).at(-1)).toEqual({
    chapter_id: sixth,
    title: '第八盏灯',
  })
})

test('a half-written outline is kept after a restart, until it is saved', async ({ page, service }) => {
  await openChapter(page, service)
  const outline = page.getByRole('textbox', { name: '章节大纲' })
  const open = () => page.getByRole('button', { name: '/ 目标' }).tap()
  await open()
  await outline.fill('潮水退去的那一天，灯先灭了。')
  await page.reload()
  await open()
  await expect(outline).toHaveValue('潮水退去的那一天，灯先灭了。')

  // The reply arrives after the page has closed.
  const save = { file, action: 'save_chapter_content' }
  await service.setNextReply({ ...save, held: true })
  const saved = page.waitForResponse(/save_chapter_content/)
  await tap(page, '保存')
  await page.goBack()
  await tap(page, '返回')
  await expect(counter(page)).toBeHidden()
  await service.release()
  await saved
  const typed = () => page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('typed:')))
  await expect.poll(typed).toEqual([])
})

test('an outline that was written on another device stays when the user changes only the length of the chapter', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await service.set(`worldChapterTexts.${sixth}.outline`, '在平板上写的大纲。')
  await page.getByRole('button', { name: '/ 目标' }).tap()
  await expect(page.getByRole('textbox', { name: '章节大纲' })).toHaveValue('在平板上写的大纲。')
  await page.getByLabel('目标字数').fill('4000')
  await tap(page, '保存')
  await closeMessage(page, '保存成功')
  expect(await service.get(`worldChapterTexts.${sixth}.outline`)).toBe('在平板上写的大纲。')
})

test('a user whose login has expired can still write an outline, and signs in when they save it', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await expireLogin(page, service)
  const refusal = page.waitForResponse(/get_chapter_detail/)
  await page.getByRole('button', { name: '/ 目标' }).tap()
  const outline = page.getByRole('textbox', { name: '章节大纲' })
  await outline.fill('')
  expect((await refusal).status()).toBe(401)
  await outline.pressSequentially('潮水退去的那一天，灯先灭了。', { delay: 50 })
  await expect(outline).toHaveValue('潮水退去的那一天，灯先灭了。')
  await tap(page, '保存')
  await expect(page).toHaveURL(/login/)
})

test('a double tap deletes a chapter once, even if the reply is lost', async ({ page, service }) => {
  await openFromStory(page, service)
  await tap(page, '删除章节')
  await service.setNextReply({ file, action: 'delete_chapter', ...timeoutAfterSuccess })
  await button(page, '确认删除').evaluate((element: HTMLElement) => {
    element.click()
    element.click()
  })
  await closeMessage(page, '删除成功')
  await expect(page).toHaveURL(/story-detail/)
  await expect(page.getByText('第5章', { exact: true })).toBeVisible()
  await expect(page.getByText('第6章', { exact: true })).toBeHidden()
  expect(await sent(service, 'delete_chapter')).toHaveLength(1)
})

test('a chapter that failed to load can only be retried, and one under review can only be read', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file, action: 'get_chapter_detail', status: 502, body: '<h1>…</h1>' })
  await signIn(page, service)
  await page.goto(`/world-story-chapter/${sixth}`)
  await expect(page.getByText('加载章节失败，请稍后重试')).toBeVisible()
  await expect(button(page, '保存')).toBeDisabled()
  await expect(page.getByRole('button')).toHaveText(['', '保存', '重新加载'])
  await service.set(`worldChapters.${sixth}.audit_status`, 'pending')
  await tap(page, '重新加载')
  await expect(page.getByText('已锁定编辑、生成和版本切换')).toBeVisible()
  await expect(editor(page)).not.toBeEditable()
  await expect(button(page, '重生成')).toBeHidden()
  await expect(button(page, '历史')).toBeHidden()
  await tap(page, '保存')
  await closeMessage(page, '该章节正在审核中或已发布，禁止编辑')
})

for (const [user, phone, buttons] of [
  ['the author of a published chapter gets the buttons for authors', '13800000000', 1],
  ['a reader of a published chapter gets no buttons for authors', '13900000000', 0],
] as const)
  test(`${user}, even if the details of its story fail to load at first`, async ({ page, service }) => {
    await signIn(page, service, phone)
    await service.setNextReply({ file, action: 'get_story_detail', drop: true })
    const secondReply = page.waitForResponse(/get_story_detail/)
    await page.goto(`/world-story-chapter/${second}`)
    await expect(counter(page)).toBeVisible()
    await expect(button(page, '漫画编辑器')).toHaveCount(buttons)
    await secondReply
    await expect(button(page, '删除章节')).toHaveCount(buttons)
  })

test('other users can read a published chapter but not edit it', async ({ page, service }) => {
  await signIn(page, service, '13900000000')
  await page.goto('/story/40')
  const secondChapter = page.getByText('第2章', { exact: true })
  await expect(secondChapter).toBeVisible()
  await service.setNextReply({ file, action: 'get_chapter_detail', held: true })
  await secondChapter.tap()
  await expect.poll(() => service.requests(file, 'get_chapter_detail')).toHaveLength(1)
  await expect(page.getByRole('button')).toHaveText([''])
  await button(page, '返回').tap()
  await service.release()

  // The text does not wait until the service has told whose story it is.
  await service.setNextReply({ file, action: 'get_story_detail', held: true })
  await secondChapter.tap()
  const expectTextOnly = async () => {
    await expect(editor(page)).not.toBeEditable()
    await expect(counter(page)).toBeVisible()
    for (const name of ['保存', '删除章节', '编辑章节标题', '漫画编辑器'])
      await expect(button(page, name)).toBeHidden()
  }
  await expectTextOnly()
  const storyReply = page.waitForResponse(/get_story_detail/)
  await service.release()
  await storyReply
  await expectTextOnly()

  await button(page, '返回').tap()
  await page.getByText('第6章', { exact: true }).tap()
  await expect(page.getByText('这一章还没有公开')).toBeVisible()
  await expect(page.getByRole('button')).toHaveText(['', '返回'])
})
