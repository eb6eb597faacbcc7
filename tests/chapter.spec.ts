import type { Locator, Page, Request } from '@playwright/test'
import {
  button,
  expect,
  errorAfterSuccess,
  timeoutAfterSuccess,
  signIn,
  tap,
  test,
  type Service,
} from './scene'

const run = { file: 'chapter.php', action: 'generate_content_stream' }
const editor = (page: Page) => page.getByRole('textbox', { name: '章节正文' })
const counter = (page: Page) => page.getByText('本章字数')
const unsaved = '(已修改)'
const currentPath = (page: Page) => page.evaluate(() => location.hash.split('?')[0])

async function openChapter(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/novel-detail/novel-detail?id=1&tab=outline')
  await page.getByRole('tab', { name: '章节' }).tap()
  await page.getByText('第24章 断桥').tap()
  await expect(editor(page)).toBeVisible()
}

async function write(page: Page, text: string) {
  await editor(page).press('Control+End')
  await page.keyboard.insertText(text)
}

const generate = (page: Page) => tap(page, '重新生成', '跳过', '确定', '确认生成')
/** Lets AI write the chapter, but breaks the connection after a part of the text has arrived. */
async function generateInPart(page: Page, service: Service) {
  await service.set('stream', { pause: 50, step: 1 })
  await service.setNextReply({ ...run, cut: 400 })
  await generate(page)
  await expect(page.locator('#stream-content')).toBeVisible()
  await service.set('stream.pause', 0)
}

const sent = async (service: Service, action: string) =>
  (await service.requests('chapter.php', action)).map(({ body }) => body)
const isSave = { predicate: (request: Request) => request.url().includes('save_content') }

/**
 * Selects two library entries that AI uses as materials for the chapter: one from a public library, and one from the
 * user's own library.
 */
async function chooseMaterials(page: Page) {
  await tap(page, '重新生成')
  for (const entry of [0, 1]) await page.getByRole('checkbox').nth(entry).tap()
  await tap(page, '确定选择', '确定')
}

test('a user who wants AI to rewrite a chapter can still cancel while choosing what AI should use, or when the price is shown, and the text stays', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  const old = await editor(page).inputValue()
  await tap(page, '重新生成', '关闭')
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await chooseMaterials(page)
  await expect(page.getByText('本次配置费用 550 字包。')).toBeVisible()
  await tap(page, '取消')
  await expect(page.getByRole('dialog', { name: '生成失败' })).toContainText('已取消生成')
  await tap(page, '知道了')
  await expect(editor(page)).toHaveValue(old)
  await expect(counter(page)).not.toContainText(unsaved)
  expect(await sent(service, run.action)).toEqual([])
})

test('AI writes a chapter with the selected materials, and its notes on the characters and the plot (章节情报) are saved only once', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await chooseMaterials(page)
  await tap(page, '确认生成')
  await expect(page.getByText('章节情报已更新')).toBeVisible()
  const [request] = await sent(service, run.action)
  expect(request.private_library.scenarios).toHaveLength(2)
  expect(request.public_library_ids).toEqual([request.private_library.scenarios[0].public_library_id])
  await tap(page, '关闭')
  await expect(counter(page)).toContainText(unsaved)
  // After a restart of the app, the 章节情报 (what AI has found about characters and plot) is restored with the text.
  await page.reload()
  await tap(page, '恢复', '情报')
  await expect(page.getByText('本章章节情报')).toBeVisible()
  await tap(page, '关闭')

  await service.setNextReply({ file: 'chapter.php', action: 'save_content', ...errorAfterSuccess })
  await tap(page, '保存', '确定', '确定')
  await expect(page.getByText('服务器繁忙')).toBeVisible()
  for (const volume of ['第一卷 归舟', '第二卷 沉灯']) {
    await tap(page, '保存', '确定')
    await page.getByRole('radio', { name: volume }).tap()
    await tap(page, '确定')
    await expect(page.getByText('保存成功')).toBeVisible()
    await expect(counter(page)).not.toContainText(unsaved)
  }
  const [first, ...others] = await sent(service, 'save_content')
  expect(first.content).toBe(await editor(page).inputValue())
  expect(first).toHaveProperty('character_result.added_characters')
  const textAlone = ['chapter_id', 'content', 'word_count']
  expect(others.map((save) => Object.keys(save))).toEqual([textAlone, textAlone])
})

/**
 * Scrolls a text up while AI is writing it, and returns its new scroll position and its height. Waits for new text
 * first: the next piece of text must not arrive before the browser has reported that the text was scrolled. Let the
 * service send a piece only once a second until then.
 */
const scrollUp = (text: Locator, distance: number) =>
  text.evaluate(async (element, distance) => {
    const isScrolled = () =>
      new Promise((resolve) => element.addEventListener('scroll', resolve, { once: true }))
    await isScrolled()
    element.scrollTop -= distance
    await isScrolled()
    // The text often moves back by a pixel when the finger is lifted.
    element.scrollTop += 1
    return [element.scrollTop, element.scrollHeight] as const
  }, distance)

test('a user who scrolls back only a little while AI is writing can read on there, and sees the new text again after scrolling to the end', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await service.set('stream.pause', 1000)
  const line = { content: '渡口的灯。\n' }
  const beginning = { content: line.content.repeat(60) }
  await service.setNextReply({ ...run, body: [beginning, ...Array(2000).fill(line)] })
  await generate(page)
  const text = page.locator('#stream-content')
  const top = () => text.evaluate((element) => element.scrollTop)
  const height = () => text.evaluate((element) => element.scrollHeight)
  const [position, end] = await scrollUp(text, 30)
  await service.set('stream.pause', 60)
  await expect.poll(height).toBeGreaterThan(end + 100)
  expect(await top()).toBe(position)
  const last = await text.evaluate((element) => {
    element.scrollTop = element.scrollHeight
    return element.scrollTop
  })
  await expect.poll(top).toBeGreaterThan(last + 100)
})

// Long chapters are edited in another kind of text field.
for (const [chapter, lines] of [
  ['a chapter', 400],
  ['a long chapter', 1200],
] as const)
  test(`a user who has scrolled up to read while AI is writing ${chapter} can read on there when it is finished`, async ({
    page,
    service,
  }) => {
    await openChapter(page, service)
    await service.set('stream.pause', 1000)
    const line = { content: '渡口的守灯人数着船。\n' }
    const beginning = { content: line.content.repeat(lines) }
    await service.setNextReply({ ...run, body: [beginning, ...Array(200).fill(line), { done: true }] })
    await generate(page)
    const [position] = await scrollUp(page.locator('#stream-content'), 1000)
    await service.set('stream.pause', 1)
    await expect(page.getByText('章节情报已更新')).toBeVisible()
    await tap(page, '关闭')
    expect(await editor(page).evaluate((field) => field.scrollTop)).toBe(position)
  })

test('the user is warned before leaving if the findings of a paid AI analysis are not saved', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await tap(page, '同步进展', '确定')
  await expect(page.getByText('章节情报已更新')).toBeVisible()
  await tap(page, '关闭', '保存', '确定', '确定')
  await expect(page.getByText('保存成功')).toBeVisible()
  await tap(page, '返回')
  await expect(page.getByText('同步得到的情报还没有保存。')).toBeVisible()
  await tap(page, '保存后离开', '确定', '确定')
  await expect.poll(() => currentPath(page)).toBe('#/pages/novel-detail/novel-detail')
  const saves = await sent(service, 'save_content')
  expect(saves.map((save) => 'character_result' in save)).toEqual([false, true])
})

test('the findings of an AI analysis are saved only with the version of the chapter that was analysed', async ({
  page,
  service,
}) => {
  await service.set('volumes', {})
  await signIn(page, service)
  await page.goto('/#/pages/chapter-read/chapter-read?id=1')
  const read = await editor(page).inputValue()
  await tap(page, '同步进展', '确定', '关闭')
  const restored = { code: 200, data: { content: '另一稿。' } }
  await service.setNextReply({
    file: 'chapter_history_api.php',
    action: 'restore_generation_version',
    body: restored,
  })
  await tap(page, '历史', '恢复此版本', '确定恢复')
  await expect(editor(page)).toHaveValue('另一稿。')
  await tap(page, '保存', '确定')
  await expect(page.getByText('保存成功')).toBeVisible()

  await page.reload()
  await tap(page, '历史', '换回此正文', '情报', '保存', '确定')
  await expect.poll(() => service.get('chapters.1.content')).toBe(read)
  const saves = await sent(service, 'save_content')
  expect(saves.map((save) => 'character_result' in save)).toEqual([false, true])
})

test('if saving the findings of an AI analysis fails after the user has left the chapter, they are there again as unsaved changes when the chapter is opened', async ({
  page,
  service,
}) => {
  await service.set('volumes', {})
  await openChapter(page, service)
  await tap(page, '同步进展', '确定', '关闭')
  const saveAndGo = async (fate: object, event: 'requestfailed' | 'requestfinished') => {
    await service.setNextReply({ file: 'chapter.php', action: 'save_content', held: true, ...fate })
    const begun = page.waitForRequest(/save_content/)
    const ended = page.waitForEvent(event as 'requestfinished', isSave)
    await tap(page, '情报', '保存', '确定')
    await begun
    await page.goBack()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await page.goBack()
    await tap(page, '直接离开')
    await service.release()
    await ended
    await page.getByText('第24章 断桥').tap()
    await expect(editor(page)).toBeVisible()
  }
  await saveAndGo({ drop: true }, 'requestfailed')
  await saveAndGo({}, 'requestfinished')
  await page.goBack()
  await expect.poll(() => currentPath(page)).toBe('#/pages/novel-detail/novel-detail')
})

test('repeating an AI analysis asks for consent if its reply was lost, but not if the phone was offline', async ({
  page,
  context,
  service,
}) => {
  await openChapter(page, service)
  await context.setOffline(true)
  await tap(page, '同步进展', '确定')
  await expect(page.getByText('同步失败：您的网络遇到问题，请刷新后重试')).toBeVisible()
  await context.setOffline(false)

  await service.setNextReply({ ...run, ...timeoutAfterSuccess })
  await tap(page, '同步进展', '确定')
  await expect(page.getByRole('dialog')).toContainText('费用也可能已经扣除')
  await tap(page, '我知道了')
  await page.reload()
  await tap(page, '同步进展')
  await expect(page.getByRole('dialog')).toContainText('再次生成会另外扣费')
  await tap(page, '再等等')
  expect(await sent(service, run.action)).toHaveLength(1)
})

test('if AI writing or analysis ends with a server error, the user is warned that a second attempt costs credits again', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  // A refusal costs nothing, so the user can let AI write again without a warning.
  const refusal = { success: false, msg: '本章正在审核，暂不能生成' }
  await service.setNextReply({ ...run, body: refusal })
  await generate(page)
  await expect(page.getByRole('dialog', { name: '生成失败' })).toContainText(refusal.msg)
  await tap(page, '知道了')

  await service.setNextReply({ ...run, ...errorAfterSuccess, times: 2 })
  await generate(page)
  await expect(page.getByRole('dialog')).toContainText('服务器繁忙')
  await expect(page.getByRole('dialog')).toContainText('完整正文稍后会出现在“历史”中')
  await tap(page, '知道了', '重新生成')
  const question = page.getByText('再次生成会另外扣费')
  await expect(question).toBeVisible()
  await tap(page, '再等等', '同步进展', '确定')
  await expect(page.getByText('同步失败')).toBeVisible()
  await tap(page, '同步进展')
  await expect(question).toBeVisible()
  await tap(page, '再等等')
  expect(await sent(service, run.action)).toHaveLength(3)
})

for (const [name, file, place] of [
  ['章节正文', 'chapter.php', 'chapter-read/chapter-read?id=24'],
  ['章节内容', 'chapter.php', 'chapter-edit/chapter-edit?id=24'],
  ['短篇正文', 'novel.php', 'short-story/short-story?id=3'],
] as const)
  test(`a text (${name}) that failed to load can be loaded again, and is not replaced by an empty one`, async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    await service.setNextReply({ file, action: 'detail', body: { code: 200, msg: '获取成功', data: [] } })
    await page.goto(`/#/pages/${place}`)
    await tap(page, '重新加载')
    await expect(page.getByRole('textbox', { name })).toHaveValue(/./)
  })

test('the user is told if the service refuses the text of a chapter, or saves it but cannot add the chapter to a volume', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await write(page, '最后一句。')
  const refusal = { status: 400, body: { code: 400, msg: '正文包含违规内容' } }
  await service.setNextReply({ file: 'chapter.php', action: 'save_content', ...refusal })
  // The second tap must not select text in the dialog.
  await button(page, '保存').dblclick()
  expect(await page.evaluate(() => String(getSelection()))).toBe('')
  await tap(page, '确定', '确定')
  await expect(page.getByText(refusal.body.msg)).toBeVisible()
  await service.setNextReply({
    file: 'volumes.php',
    action: 'add_chapter',
    body: { code: 400, msg: '分卷已锁定' },
  })
  await tap(page, '保存', '确定')
  await page.getByRole('radio', { name: '第二卷 沉灯' }).tap()
  await tap(page, '确定')
  await expect(page.getByText('正文已保存，但添加到分卷失败')).toBeVisible()
  await expect(counter(page)).not.toContainText(unsaved)
  expect((await service.get('chapters.24')).content).toMatch(/最后一句。$/)
})

test('a user who taps 保存后离开 (save and leave), but types more text during the save, stays in the chapter', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await write(page, '第一句。')
  await tap(page, '返回')
  await expect(page.getByText('您有未保存的内容，确定要离开吗？')).toBeVisible()
  await service.setNextReply({ file: 'chapter.php', action: 'save_content', held: true })
  const begun = page.waitForRequest(/save_content/)
  await tap(page, '保存后离开', '确定', '确定')
  await begun
  await write(page, '第二句。')
  await service.release()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(counter(page)).toContainText(unsaved)

  await tap(page, '保存', '确定', '确定')
  await expect(page.getByText('第24章 断桥')).toBeVisible()
  await expect.poll(() => currentPath(page)).toBe('#/pages/novel-detail/novel-detail')
  const texts = (await sent(service, 'save_content')).map(({ content }) => content.slice(-8))
  expect(texts).toEqual([expect.stringMatching(/第一句。$/), '第一句。第二句。'])
})

test('a user who taps 保存后离开 while a changed title is being saved leaves with both title and text saved', async ({
  page,
  service,
}) => {
  await service.set('volumes', {})
  await openChapter(page, service)
  await write(page, '最后一句。')
  await service.setNextReply({ file: 'chapter.php', action: 'update_title', held: true })
  await tap(page, '编辑章节标题')
  await page.getByPlaceholder('请输入章节标题').fill('断桥之后')
  await tap(page, '保存')
  await page.goBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.goBack()
  // The loading indicator blocks taps, but not the keyboard.
  await button(page, '保存后离开').press('Enter')
  await service.release()
  await tap(page, '确定')
  await expect(page.getByText('第24章 断桥之后')).toBeVisible()
  await expect.poll(() => currentPath(page)).toBe('#/pages/novel-detail/novel-detail')
  expect((await service.get('chapters.24')).content).toMatch(/最后一句。$/)
})

test('a text whose save fails after the user has left can be restored', async ({ page, service }) => {
  await openChapter(page, service)
  await write(page, '最后一句。')
  const typed = await editor(page).inputValue()
  await service.setNextReply({ file: 'chapter.php', action: 'save_content', held: true, drop: true })
  const begun = page.waitForRequest(/save_content/)
  const broken = page.waitForEvent('requestfailed', isSave)
  await tap(page, '保存', '确定', '确定')
  await begun
  await page.goBack()
  await tap(page, '直接离开')
  await service.release()
  await broken
  await page.getByText('第24章 断桥').tap()
  await tap(page, '恢复')
  await expect(editor(page)).toHaveValue(typed)

  await service.setNextReply({ file: 'chapter.php', action: 'save_content', held: true })
  await tap(page, '保存', '确定', '确定')
  await page.goBack()
  await tap(page, '保存后离开')
  await service.release()
  await expect.poll(() => currentPath(page)).toBe('#/pages/novel-detail/novel-detail')
  expect((await service.get('chapters.24')).content).toBe(typed)
})

test('if the connection breaks while AI rewrites a chapter, both the old text and the new one can be restored', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await write(page, '手写的一句。')
  const typed = await editor(page).inputValue()
  await generateInPart(page, service)
  const told = page.getByRole('dialog').filter({ hasText: '没有收到答复' })
  await expect(told).toContainText('完整正文稍后会出现在“历史”中')
  await tap(page, '知道了')
  await page.goBack()
  await tap(page, '直接离开')

  await page.getByText('第24章 断桥').tap()
  await expect(counter(page)).not.toContainText(unsaved)
  await tap(page, '重新生成', '再等等')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await tap(page, '历史', '恢复此版本', '确定恢复')
  await expect(counter(page)).toContainText(/ 2\d{3} \(已修改\)/)
  await tap(page, '历史', '换回此正文')
  await expect(editor(page)).toHaveValue(typed)
})

test('if the user saves a text that AI has not finished, the old text of the chapter can be restored from the history', async ({
  page,
  service,
}) => {
  await service.set('volumes', {})
  await openChapter(page, service)
  const old = await editor(page).inputValue()
  await generateInPart(page, service)
  await tap(page, '知道了')
  await page.goBack()
  await tap(page, '保存后离开', '确定')
  await page.getByText('第24章 断桥').tap()
  await expect(editor(page)).toHaveValue(/^[^]{1,500}$/)
  await tap(page, '历史', '换回此正文')
  await expect(editor(page)).toHaveValue(old)
})

test('if a link opens an old chapter as if it were new and the user saves it without text, the old text can be restored from the history', async ({
  page,
  service,
}) => {
  await service.set('volumes', {})
  await signIn(page, service)
  const link = '/pages/chapter-read/chapter-read?id=24&amp;directFill=true'
  await service.set('articles.1.content', `<a href="${link}">看看这一章</a>`)
  const old = await service.get('chapters.24.content')
  const follow = async (leave: string) => {
    await page.goto('/#/pages/article-detail/article-detail?id=1')
    await page.getByText('看看这一章').tap()
    await expect(page.getByText('暂无章节内容')).toBeVisible()
    await expect(counter(page)).toContainText(unsaved)
    await page.goBack()
    await tap(page, leave)
  }
  await follow('直接离开')
  await expect.poll(() => currentPath(page)).toBe('#/pages/novel-detail/novel-detail')
  await follow('保存后离开')
  await tap(page, '确定')
  await expect.poll(() => currentPath(page)).toBe('#/pages/novel-detail/novel-detail')
  expect(await service.get('chapters.24.content')).toBe('')

  await page.goto('/#/pages/chapter-read/chapter-read?id=24')
  await tap(page, '历史')
  await expect(page.getByText('被替换的正文')).toHaveCount(1)
  await tap(page, '换回此正文')
  await expect(editor(page)).toHaveValue(old)
})

test('an unsaved text can be restored after the user has left to buy credits', async ({ page, service }) => {
  await openChapter(page, service)
  await write(page, '手写的一句。')
  const typed = await editor(page).inputValue()
  await service.setNextReply({ ...run, body: { code: 402, msg: '字数不足，请购买字包' } })
  await generate(page)
  await tap(page, '去开通')
  await expect.poll(() => currentPath(page)).toBe('#/pages/vip/vip')

  await page.goto('/#/pages/chapter-read/chapter-read?chapterId=24')
  await tap(page, '恢复')
  await expect(editor(page)).toHaveValue(typed)
})

test('an unsaved text on the phone is offered only to the user who has typed it', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await write(page, '手写的一句。')
  const typed = await editor(page).inputValue()
  const reopenAs = async (user: { id: number }) => {
    await page.evaluate((user) => localStorage.setItem('user', JSON.stringify(user)), user)
    await page.reload()
    await expect(editor(page)).toBeVisible()
  }
  // User 2 may also edit the novel, but must not see what user 1 has typed.
  await reopenAs({ id: 2 })
  await expect(editor(page)).not.toHaveValue(typed)
  await expect(button(page, '恢复')).toBeHidden()

  await reopenAs({ id: 1 })
  await tap(page, '恢复')
  await expect(editor(page)).toHaveValue(typed)
})

test('a long text is saved exactly as the editor shows it: after typing, after replacing all of it, and after undo', async ({
  page,
  service,
}) => {
  const stored = '渡口的守灯人。\n\n'.repeat(1200)
  await service.set('chapters.24.content', stored)
  await service.set('volumes', {})
  await openChapter(page, service)
  const save = async () => {
    await tap(page, '保存', '确定')
    await expect(page.getByText('保存成功')).toBeVisible()
    await expect(page.getByText('保存成功')).toBeHidden()
    return (await sent(service, 'save_content')).at(-1).content
  }
  await editor(page).press('Control+a')
  await page.keyboard.type('新')
  await page.keyboard.press('Enter')
  await page.keyboard.type('文')
  expect(await save()).toBe('新\n文')

  for (let steps = 0; steps < 5; steps++) await editor(page).press('Control+z')
  await editor(page).press('Control+Home')
  await page.keyboard.type('开头')
  await page.keyboard.press('Enter')
  await write(page, '结尾')
  expect(await save()).toBe(`开头\n${stored}结尾`)
})

test('a new title, a new outline and the deletion of a chapter are reported as successful even if the replies are lost', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  const file = 'chapter.php'
  await service.setNextReply({ file, action: 'update_title', lose: true })
  await tap(page, '编辑章节标题')
  await page.getByPlaceholder('请输入章节标题').fill('断桥之后')
  await tap(page, '保存')
  await expect(page.getByText('保存成功')).toBeVisible()
  await service.setNextReply({ file, action: 'update_outline', ...timeoutAfterSuccess })
  await tap(page, '修改章纲')
  await page.getByPlaceholder('请输入章节大纲').fill('桥断了，船还在。')
  await tap(page, '确认保存')
  await expect(page.getByText('章节信息更新成功')).toBeVisible()
  expect(await service.get('chapters.24.chapter_title')).toBe('断桥之后')

  await service.setNextReply({ file: 'chapter.php', action: 'delete', ...timeoutAfterSuccess })
  await tap(page, '删除章节', '确认删除')
  await expect(page.getByText('删除成功')).toBeVisible()
  await expect.poll(() => currentPath(page)).toBe('#/pages/novel-detail/novel-detail')
  await expect(page.getByText('第24章 断桥')).toBeHidden()
})

test('opening and closing a chapter many times leaves no memory or pages behind', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  const session = await page.context().newCDPSession(page)
  const memory = async () => {
    await session.send('HeapProfiler.collectGarbage')
    return (await session.send('Runtime.getHeapUsage')).usedSize / 1024 / 1024
  }
  const goRound = async () => {
    await tap(page, '返回')
    await page.getByText('第24章 断桥').tap()
    await expect(editor(page)).toBeVisible()
  }
  await goRound()
  await goRound()
  const before = await memory()
  for (let round = 0; round < 10; round++) await goRound()
  // Work that is still running keeps the last page in memory for a moment, so the memory is measured repeatedly.
  await expect.poll(async () => (await memory()) - before).toBeLessThan(2)
  await expect(page.locator('[data-page]')).toHaveCount(2)
})
