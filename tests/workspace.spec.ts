import type { Locator, Page } from '@playwright/test'
import { drag } from './drag'
import { button, expect, errorAfterSuccess, numeric, signIn, test, type Service } from './scene'
import { setAppVisible } from './show-app'

const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).tap()

async function openNovel(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/novel-detail/novel-detail?id=1')
}

/** A number in the header of the novel, such as the one labelled 小说字数. */
const headerNumber = (page: Page, label: string) =>
  page.locator('dl > div').filter({ hasText: label }).locator('dd')

test('the header shows the word count, and a new title is saved without the spaces around it', async ({
  page,
  service,
}) => {
  await service.fill({ kind: 'chapters', count: 12, words: 9999 })
  await openNovel(page, service)
  await expect(headerNumber(page, '小说字数')).toHaveText('9,999')
  await service.fill({ kind: 'chapters', count: 12, words: 10_000 })
  await page.reload()
  await expect(headerNumber(page, '小说字数')).toHaveText('1.0万')

  await button(page, '修改小说名称').tap()
  const name = page.getByPlaceholder('请输入小说名称')
  await name.fill('   ')
  await button(page, '确定').tap()
  await expect(page.getByText('请输入小说名称')).toBeVisible()
  await name.fill('  新名 ')
  await service.setNextReply({ file: 'novel.php', action: 'update', ...errorAfterSuccess })
  await button(page, '确定').tap()
  await expect(page.getByText('修改成功')).toBeVisible()
  await expect(page.getByRole('heading', { name: '新名', exact: true })).toBeVisible()
  expect((await service.requests('novel.php', 'update')).map(({ body }) => body)).toEqual([
    { id: '1', title: '新名' },
  ])
})

test('a chapter that the service refuses to remove stays in its volume', async ({ page, service }) => {
  await openNovel(page, service)
  const volumes = page.getByRole('article')
  await expect(volumes.getByRole('button', { name: /卷/ })).toHaveText([/第三卷/, /第二卷/, /第一卷/])
  const [open, loose] = [volumes.first(), page.getByText('未分配分卷的章节').locator('..')]
  await expect(open).toContainText('第22章')
  await expect(loose).toContainText('2 章')

  await service.setNextReply({
    file: 'volumes.php',
    action: 'remove_chapter',
    body: { code: 400, msg: '分卷已锁定' },
  })
  await button(page, '移出').tap()
  await expect(page.getByText('分卷已锁定')).toBeVisible()
  await expect(open).toContainText('第22章')

  await button(page, '移出').tap()
  await expect(page.getByText('移出成功')).toBeVisible()
  await expect(open).toContainText('0 章')
  await expect(open).toContainText('该分卷暂无章节')
  await expect(loose).toContainText('3 章')
})

test('a double tap on 移出 removes one chapter from the volume, not two', async ({ page, service }) => {
  await page.clock.install()
  await openNovel(page, service)
  await page.getByRole('button', { name: '第二卷' }).tap()
  const open = page.getByRole('article').filter({ hasText: '第二卷' })
  await expect(open).toContainText('11 章')
  const { x, y, width, height } = (await button(page, '移出').first().boundingBox())!
  const finger: [number, number] = [x + width / 2, y + height / 2]
  await page.clock.pauseAt(Date.now() + 60_000)
  await page.touchscreen.tap(...finger)
  await expect(open).toContainText('10 章')
  await page.touchscreen.tap(...finger)
  await page.clock.runFor(1000)
  await button(page, '移出').first().tap()
  await expect(open).toContainText('9 章')
  expect(await service.requests('volumes.php', 'remove_chapter')).toHaveLength(2)
})

test('a retry after a lost reply creates no second volume, and deleting a volume keeps its chapters', async ({
  page,
  service,
}) => {
  await openNovel(page, service)
  const volumes = page.getByRole('article')
  const name = async (text: string) => {
    await page.getByPlaceholder('请输入分卷名称').fill(text)
    await button(page, '确定').tap()
  }
  await button(page, '+ 新增分卷').tap()
  // The service creates the volume, but its reply is lost, and the list cannot be loaded to look for the volume.
  await service.setNextReply({ file: 'volumes.php', action: 'add', lose: true })
  await service.setNextReply({ file: 'volumes.php', action: 'list', status: 502 })
  await name('第四卷 远岸')
  await expect(page.getByText('保存失败，请重试')).toBeVisible()
  await button(page, '确定').tap()
  await expect(volumes).toHaveText([/第四卷 远岸/, /第三卷/, /第二卷/, /第一卷/])
  expect(await service.requests('volumes.php', 'add')).toHaveLength(1)

  const second = volumes.filter({ hasText: '第二卷' })
  await second.getByRole('button', { name: '编辑' }).tap()
  await name('第二卷 归途')
  await expect(second).toContainText('归途')
  await second.getByRole('button', { name: '删除' }).tap()
  const question = page.getByRole('dialog', { name: '确认删除' })
  await service.setNextReply({
    file: 'volumes.php',
    action: 'delete',
    body: { code: 400, msg: '分卷已锁定' },
  })
  await question.getByRole('button', { name: '确定' }).tap()
  await expect(page.getByText('分卷已锁定')).toBeVisible()
  await second.getByRole('button', { name: '删除' }).tap()
  await question.getByRole('button', { name: '确定' }).tap()
  await expect(volumes).toHaveText([/第四卷/, /第三卷/, /第一卷/])
  await expect(page.getByText('未分配分卷的章节').locator('..')).toContainText('13 章')
  await page.reload()
  await expect(volumes).toHaveText([/第四卷/, /第三卷/, /第一卷/])
})

test('if the reply to a deletion was lost, a deleted volume, event or character disappears, but for the latest memory of a character the user is only told that it may be deleted already', async ({
  page,
  service,
}) => {
  await openNovel(page, service)
  const deletes = (file: string, action: string) => service.setNextReply({ file, action, lose: true })
  const confirm = () =>
    page.getByRole('dialog', { name: '确认删除' }).getByRole('button', { name: '确定' }).tap()
  const isGone = async (what: Locator) => {
    await confirm()
    await expect(page.getByText('删除成功')).toBeVisible()
    await expect(what).toHaveCount(0)
  }

  const volume = page.getByRole('article').filter({ hasText: '第二卷' })
  await deletes('volumes.php', 'delete')
  await volume.getByRole('button', { name: '删除' }).tap()
  await isGone(volume)

  await openTab(page, '线索')
  const event = page.getByRole('button', { name: '半张地图' })
  await event.tap()
  await deletes('plot_lines.php', 'delete_event')
  await button(page, '删除事件').tap()
  await isGone(event)

  await openTab(page, '角色')
  await deletes('character.php', 'delete_character')
  await button(page, '删除罗叔').tap()
  await isGone(button(page, '删除罗叔'))

  await page.getByRole('button', { name: /^苏晴/ }).tap()
  await deletes('character.php', 'delete_latest_memory')
  await button(page, '删除最新记忆').tap()
  await confirm()
  await expect(page.getByText('最新记忆可能已删除，请勿重复操作')).toBeVisible()
})

test('a deleted chapter disappears from the list of chapters, unless the service refuses', async ({
  page,
  service,
}) => {
  await openNovel(page, service)
  await page.getByText('第24章 断桥').tap()
  const removal = page.getByRole('dialog').filter({ hasText: '删除操作不可逆' })
  await service.setNextReply({
    file: 'chapter.php',
    action: 'delete',
    body: { code: 400, msg: '章节已发布' },
  })
  await button(page, '删除章节').tap()
  await removal.getByRole('button', { name: '确认删除' }).tap()
  await expect(page.getByText('章节已发布')).toBeVisible()
  await removal.getByRole('button', { name: '确认删除' }).tap()
  await expect(page.getByText('删除成功')).toBeVisible()
  await expect(page.getByRole('heading', { name: '长夜渡' })).toBeVisible()
  await expect(page.getByText('第23章')).toBeVisible()
  await expect(page.getByText('第24章')).toHaveCount(0)
  const deleted = await service.requests('chapter.php', 'delete')
  expect(deleted.map(({ body }) => body)).toEqual(Array(2).fill({ chapter_id: numeric(24) }))
})

test('volumes that failed to load can be retried, and the chapters appear without them', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file: 'volumes.php', action: 'list', body: { code: 500, msg: '服务繁忙' } })
  await openNovel(page, service)
  const missing = page.getByText('分卷加载失败，点击重试')
  await expect(missing).toBeVisible()
  await expect(page.getByText('暂无分卷')).toHaveCount(0)
  await expect(page.getByText('第22章')).toBeVisible()

  await button(page, '+ 添加到分卷').first().tap()
  const choice = page.getByRole('dialog', { name: '添加到分卷' })
  await service.setNextReply({
    file: 'volumes.php',
    action: 'list',
    body: { code: 200, data: { 4: { id: 2, volume_name: '沉灯' } } },
  })
  await choice.getByText('分卷加载失败，点击重试').tap()
  await choice.getByRole('button', { name: '沉灯' }).tap()
  await expect(page.getByText('添加成功')).toBeVisible()
  await expect(missing).toHaveCount(0)
  await expect(page.getByRole('article')).toHaveCount(3)

  await button(page, '+ 添加到分卷').tap()
  await choice.getByRole('button', { name: '沉灯' }).tap()
  const placed = async () =>
    (await service.requests('volumes.php', 'add_chapter')).map(({ body }) => Number(body.chapter_id))
  await expect.poll(placed).toEqual([24, 23])
})

test('the list of 300 chapters can be scrolled to its end', async ({ page, service }) => {
  await service.fill({ kind: 'chapters', count: 300 })
  await openNovel(page, service)
  const first = page.getByText('第23章')
  await expect(page.getByText('第300章')).toBeVisible()
  await expect(first).toHaveCount(0)
  await page.getByRole('main').evaluate((main) => main.parentElement!.scrollTo(0, main.scrollHeight))
  await expect(first).toBeInViewport()
})

test('a volume that is opened below a long open volume stays on the screen', async ({ page, service }) => {
  await service.fill({ kind: 'chapters', count: 200, volumes: 2 })
  await openNovel(page, service)
  const [first, second] = [0, 1].map((place) => page.getByRole('button', { name: '100 章' }).nth(place))
  await expect(first!).toHaveAttribute('aria-expanded', 'true')
  await second!.tap()
  await expect(first!).toHaveAttribute('aria-expanded', 'false')
  await expect(second!).toBeInViewport()
  await expect(page.getByText('第100章')).toBeInViewport()
})

test('if the chapters fail to load, the novel is shown and the user can retry', async ({ page, service }) => {
  await service.setNextReply({ file: 'chapter.php', action: 'list', status: 500, times: 3 })
  await openNovel(page, service)
  await expect(page.getByRole('heading', { name: '长夜渡' })).toBeVisible()
  await expect(page.getByText('加载失败，请刷新重试').first()).toBeVisible()
  await button(page, '重新加载').tap()
  await expect(page.getByText('第22章')).toBeVisible()
})

test('editing a section of the outline keeps the other sections, even if the novel reloads slowly', async ({
  page,
  service,
}) => {
  const outline = (plot: string, highlights = '一封信') =>
    `主角：沈渡\n\n故事背景设定：\n江边小镇\n\n故事主要情节：\n${plot}\n\n亮点&简介：\n${highlights}`
  await service.set('novels.1.outline', outline('旧情节'))
  await openNovel(page, service)
  await openTab(page, '大纲')
  await button(page, '修改故事主要情节').tap()
  await page.getByPlaceholder('请输入故事主要情节').fill('新情节')
  await service.setNextReply({ file: 'novel.php', action: 'detail', held: true })
  const notice = page.getByRole('dialog', { name: '提示' })
  const save = async () => {
    await button(page, '保存').tap()
    await expect(notice).toContainText('保存成功')
    await button(page, '确定').tap()
  }
  await save()
  await button(page, '修改亮点&简介').tap()
  await page.getByPlaceholder('请输入亮点&简介').fill('两封信')
  await save()
  await page.reload()
  await openTab(page, '大纲')
  await expect(page.getByRole('article')).toHaveText([/两封信/, /江边小镇/, /新情节/])
  const saved = await service.requests('novel.php', 'update')
  expect(saved.map(({ body }) => body.outline)).toEqual([outline('新情节'), outline('新情节', '两封信')])

  await service.setNextReply({ file: 'novel.php', action: 'update', lose: true })
  await button(page, '修改故事背景设定').tap()
  await page.getByPlaceholder('请输入故事背景设定').fill('江心的岛')
  await save()
  await expect(page.getByRole('article').nth(1)).toContainText('江心的岛')
})

test('a half-written section of the outline is kept after a reload, and the other sections show their newest text', async ({
  page,
  service,
}) => {
  const outline = (background: string, plot: string) =>
    `故事背景设定：\n${background}\n\n故事主要情节：\n${plot}\n\n亮点&简介：\n一封信`
  await service.set('novels.1.outline', outline('江边小镇', '旧情节'))
  await openNovel(page, service)
  await openTab(page, '大纲')
  const background = page.getByPlaceholder('请输入故事背景设定')
  await button(page, '修改故事背景设定').tap()
  await background.fill('江心的岛')
  await page.reload()

  await service.set('novels.1.outline', outline('江边小镇', '新情节'))
  await page.reload()
  await openTab(page, '大纲')
  await button(page, '修改故事主要情节').tap()
  await expect(page.getByPlaceholder('请输入故事主要情节')).toHaveValue('新情节')
  await button(page, '取消').tap()
  await button(page, '修改故事背景设定').tap()
  await expect(background).toHaveValue('江心的岛')
  await button(page, '保存').tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(await service.get('novels.1.outline')).toBe(outline('江心的岛', '新情节'))
  expect(
    await page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('typed:'))),
  ).toEqual([])
})

test('while the keyboard is open, the author of a long text can scroll from its last line to its first', async ({
  page,
  service,
}) => {
  await openNovel(page, service)
  await openTab(page, '大纲')
  await button(page, '修改故事背景设定').tap()
  const text = page.getByPlaceholder('请输入故事背景设定')
  await text.fill('江边小镇\n'.repeat(15))
  // The height that the keyboard leaves on a small phone.
  await page.setViewportSize({ width: 375, height: 390 })
  await text.press('a')
  const isTopHidden = async () => {
    const title = await page.getByRole('heading', { name: '修改故事背景设定' }).boundingBox()
    return (await text.boundingBox())!.y < title!.y + title!.height
  }
  await expect.poll(isTopHidden).toBe(true)
  await expect(async () => {
    await drag(page, { x: 190, y: 150 }, { x: 190, y: 280 }, true)
    expect(await isTopHidden()).toBe(false)
  }).toPass()
})

test('unsaved settings of a novel are kept when the user switches to another app or closes the sheet with Back', async ({
  page,
  service,
}) => {
  await openNovel(page, service)
  await openTab(page, '设定')
  await button(page, '修改').tap()
  await expect(page.getByLabel('目标章节')).toHaveValue('200')
  await page.getByLabel('目标章节').fill('300')

  await service.set('novels.1.idea', '在别处改过的思路')
  for (const shown of [false, true]) await setAppVisible(page, shown)
  await expect(page.getByText('在别处改过的思路')).toBeAttached()
  await page.evaluate(() => history.back())
  await expect(page.getByRole('dialog')).toBeHidden()
  // Wait until the overlay has faded out. A tap on it would scroll the page, and that hides the button.
  await expect(page.locator('.van-overlay:visible')).toHaveCount(0)
  await button(page, '修改').tap()
  await expect(page.getByLabel('目标章节')).toHaveValue('300')

  await page.getByLabel('创作思路').fill('')
  await button(page, '保存').tap()
  await expect(page.getByText('创作思路不能为空')).toBeVisible()
  await button(page, '确定').tap()
  await page.getByLabel('创作思路').fill('新的思路')
  await button(page, '保存').tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  await page.reload()
  await openTab(page, '设定')
  await expect(page.locator('dl > div').filter({ hasText: '目标章节' })).toContainText('300')
})

test('if the progress (伏笔进展) of a foreshadowing has changed since it was last opened, renaming the foreshadowing keeps the new progress', async ({
  page,
  service,
}) => {
  await openNovel(page, service)
  await openTab(page, '设定')
  await openTab(page, '伏笔管理')
  const edit = button(page, '编辑').first()
  const progress = page.getByLabel('伏笔进展')
  await edit.tap()
  await expect(progress).toHaveValue('信纸上多出了第四个名字。')
  await page.evaluate(() => history.back())
  await expect(page.getByRole('dialog')).toBeHidden()
  await openTab(page, '章节')
  await page.getByText('第22章').tap()
  await expect(button(page, '同步进展')).toBeVisible()
  await service.set('foreshadows.1.progress', '第五个名字被划去。')
  await service.setNextReply({ file: 'foreshadow.php', action: 'list', held: true })
  await page.evaluate(() => history.back())

  await openTab(page, '设定')
  await edit.tap()
  await page.getByLabel('伏笔名称').fill('来信')
  await button(page, '保存').tap()
  await service.release()
  await expect(page.getByText('保存成功')).toBeVisible()
  const [saved] = await service.requests('foreshadow.php', 'update')
  expect(saved!.body).toMatchObject({ name: '来信', progress: '第五个名字被划去。' })
  await button(page, '确定').tap()
  await edit.tap()
  await expect(progress).toHaveValue('第五个名字被划去。')
})

test('a foreshadowing is created only once if the reply is lost, and stays if the service refuses to delete it', async ({
  page,
  service,
}) => {
  await openNovel(page, service)
  await openTab(page, '设定')
  await openTab(page, '伏笔管理')
  const notice = page.getByRole('dialog', { name: '提示' })
  const items = page.getByRole('article')
  await expect(items).toHaveCount(5)

  await button(page, '添加伏笔').tap()
  await page.getByLabel('伏笔名称').fill('半张地图')
  await page.getByLabel('伏笔内容').fill('另一半在船家手里。')
  await service.setNextReply({ file: 'foreshadow.php', action: 'create', lose: true })
  await button(page, '保存').tap()
  await expect(notice).toContainText('保存成功')
  await button(page, '确定').tap()
  await expect(items).toHaveCount(6)

  const item = items.filter({ hasText: '半张地图' })
  for (const [reply, words, left] of [
    [{ body: { code: 400, msg: '伏笔正在使用' } }, '伏笔正在使用', 1],
    [{ lose: true }, '删除成功', 0],
  ] as const) {
    await service.setNextReply({ file: 'foreshadow.php', action: 'delete', ...reply })
    await item.getByRole('button', { name: '删除' }).tap()
    await page.getByRole('dialog', { name: '确认删除' }).getByRole('button', { name: '确定' }).tap()
    await expect(notice).toContainText(words)
    await button(page, '确定').tap()
    await expect(item).toHaveCount(left)
  }
  await expect(items).toHaveCount(5)
})

test('if the app cannot read what the author has filled into the template of a novel, saving the settings does not overwrite it', async ({
  page,
  service,
}) => {
  await service.set('novels.1.template_data', '{"chapter_count": 20')
  await openNovel(page, service)
  await openTab(page, '设定')
  await button(page, '修改').tap()
  await page.getByLabel('创作思路').fill('新的思路')
  await button(page, '保存').tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  const [saved] = await service.requests('novel.php', 'update')
  expect(saved!.body).not.toHaveProperty('template_data')
})

test('the novel can be downloaded as a text file, and a failed download shows the reason', async ({
  page,
  service,
}) => {
  await openNovel(page, service)
  const file = page.waitForEvent('download')
  await button(page, '下载TXT').tap()
  await expect(page.getByText(/下载中 \d+%/)).toBeVisible()
  await expect(page.getByText('下载成功')).toBeVisible()
  expect((await file).suggestedFilename()).toBe('长夜渡.txt')

  for (const [failure, words] of [
    [{ status: 500 }, '下载失败'],
    [{ body: { code: 403, msg: '今日导出次数已用完' } }, '今日导出次数已用完'],
    [{ cut: 12 }, '下载失败'],
    [{ body: '<html>Bad Gateway</html>' }, '下载失败'],
  ] as const) {
    await expect(page.getByText(words)).toBeHidden()
    await service.setNextReply({ file: 'chapter.php', action: 'export_txt', ...failure })
    await button(page, '下载TXT').tap()
    await expect(page.getByText(words)).toBeVisible()
  }

  await service.setNextReply({ file: 'chapter.php', action: 'export_txt', held: true })
  await button(page, '下载TXT').tap()
  await expect(page.getByText('准备下载')).toBeVisible()
  await page.goBack()
  await page.getByRole('button', { name: '我的' }).tap()
})
