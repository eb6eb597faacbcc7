import { expect, signIn, tap, test } from './scene'
import { setAppVisible } from './show-app'

const onTablet = '在平板上写的。'
const onPhone = '在手机上写的。'

const forms: [string, string, string, string, string, string][] = [
  [
    'the details of a short story',
    'short-story/short-story?id=3',
    '查看信息',
    '请输入笔名',
    '保存修改',
    'novels.3.title',
  ],
  [
    'the outline of a chapter',
    'chapter-read/chapter-read?chapterId=24',
    '修改章纲',
    '请输入章节大纲',
    '确认保存',
    'chapters.24.chapter_title',
  ],
  [
    'an entry of the private library',
    'private-library/private-library',
    '编辑',
    '例如：扮猪吃老虎',
    '保存',
    'libraryItems.1.content',
  ],
]
for (const [what, address, opener, field, save, changed] of forms)
  test(`saving ${what} keeps what the user has changed on another device while the page was open`, async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    await page.goto(`/#/pages/${address}`)
    const open = page.getByRole('button', { name: opener, exact: true }).first()
    await expect(open).toBeVisible()
    await service.set(changed, onTablet)
    await open.tap()
    const isShown = () =>
      page.evaluate(
        (text) =>
          document.body.innerText.includes(text) ||
          [...document.querySelectorAll('textarea')].some(({ value }) => value === text),
        onTablet,
      )
    await expect.poll(isShown).toBe(true)
    await page.getByPlaceholder(field).fill(onPhone)
    await tap(page, save)
    await expect(page.getByText(/成功/)).toBeVisible()
    expect(await service.get(changed)).toBe(onTablet)
    expect(JSON.stringify(await service.get(changed.replace(/\.\w+$/, '')))).toContain(onPhone)
  })

/** For each text: its page, the field and the buttons with which its title is changed, and the request that loads it. */
const titles: [string, string, [string, string, ...string[]], [string, string], string[]][] = [
  [
    'chapter',
    'chapter-read/chapter-read?chapterId=24',
    ['请输入章节标题', '编辑章节标题', '保存'],
    ['chapter.php', 'detail'],
    ['chapters.24.content'],
  ],
  [
    'short story',
    'short-story/short-story?id=3',
    ['请输入书名', '查看信息', '保存修改'],
    ['novel.php', 'detail'],
    ['novels.3.content'],
  ],
  [
    'chapter of a world',
    'world-story-chapter/world-story-chapter?id=574',
    ['请输入章节标题', '编辑章节标题', '保存', '我知道了'],
    ['worldview.php', 'get_chapter_detail'],
    ['worldChapterTexts.574.content_text', 'worldChapters.574.id'],
  ],
]
for (const [text, address, [field, opener, ...buttons], [file, action], paths] of titles)
  test(`a new title of a ${text} stays, even if an older reply arrives after it was saved`, async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    await page.goto(`/#/pages/${address}`)
    await tap(page, opener)
    // The text has changed as well, so that the app shows a question as soon as it has read the older reply.
    await service.set(paths[0]!, '在平板上写的。')
    const records = await Promise.all(paths.map((path) => service.get(path.replace(/\.\w+$/, ''))))
    const body = { code: 200, data: Object.assign({}, ...records) }
    await service.setNextReply({ file, action, held: true, body })
    for (const shown of [false, true]) await setAppVisible(page, shown)

    await page.getByPlaceholder(field).fill('第八盏灯')
    await tap(page, ...buttons)
    const title = page.locator('h1', { hasText: '第八盏灯' })
    await expect(title).toBeVisible()
    await service.release()
    await expect(page.getByText('云端有更新的正文')).toBeVisible()
    await expect(title).toBeVisible()
  })

test('a chapter that the user renames and then gives its old title back keeps it, even if a reply from in between arrives later', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/chapter-read/chapter-read?chapterId=24')
  const title = page.locator('h1')
  await expect(title).toHaveText(/断桥/)
  const data = { ...(await service.get('chapters.24')), chapter_title: '第八盏灯', content: '在平板上写的。' }
  await service.set('chapters.24.content', data.content)
  await service.setNextReply({ file: 'chapter.php', action: 'detail', held: true, body: { code: 200, data } })
  for (const shown of [false, true]) await setAppVisible(page, shown)
  for (const typed of ['第八盏灯', '断桥']) {
    await tap(page, '编辑章节标题')
    await page.getByPlaceholder('请输入章节标题').fill(typed)
    await tap(page, '保存')
    await expect(title).toContainText(typed)
  }
  await service.release()
  await expect(page.getByText('云端有更新的正文')).toBeVisible()
  await expect(title).toContainText('断桥')
})

test('a section of the outline of a novel that was left half typed and finished on another device is offered', async ({
  page,
  service,
}) => {
  const section = page.getByRole('textbox', { name: '故事主要情节' })
  await signIn(page, service)
  await page.goto('/#/pages/novel-detail/novel-detail?id=1&tab=outline')
  await tap(page, '修改故事主要情节')
  const plot = await section.inputValue()
  await section.fill('两个人')
  await page.goBack()
  const outline: string = await service.get('novels.1.outline')
  await service.set('novels.1.outline', outline.replace(plot, onTablet))
  await page.reload()
  await tap(page, '修改故事主要情节', '显示')
  await expect(section).toHaveValue(onTablet)
})

test('the outline of a chapter that was left half typed and finished on another device is offered, but not a text that was saved here', async ({
  page,
  service,
}) => {
  const outline = page.getByPlaceholder('请输入章节大纲')
  const reopen = async () => {
    await page.goBack()
    await expect(outline).toBeHidden()
    await tap(page, '修改章纲')
  }
  await signIn(page, service)
  await page.goto('/#/pages/chapter-read/chapter-read?chapterId=24')
  await tap(page, '修改章纲')
  await outline.fill('两个人')
  await service.set('chapters.24.chapter_outline', onTablet)
  await reopen()
  await tap(page, '显示')
  await expect(outline).toHaveValue(onTablet)

  // The reply to the save is lost. The service has saved the outline, but replaced a word in it.
  await outline.fill(onPhone)
  await service.setNextReply({ file: 'chapter.php', action: 'update_outline', drop: true })
  await tap(page, '确认保存', '知道了')
  await service.set('chapters.24.chapter_outline', '在**上写的。')
  await service.set('chapters.24.max_words', 3200)
  await reopen()
  await expect(page.getByLabel('目标字数')).toHaveValue('3200')
  await expect(outline).toHaveValue(onPhone)
  // If a question had appeared, Back would only close that.
  await page.goBack()
  await expect(outline).toBeHidden()
})

/** For each sheet: its page, the button that opens it, its field, and where the service keeps the text. */
const openSheets: [string, string, string, string, string][] = [
  [
    'the outline of a chapter',
    'chapter-read/chapter-read?chapterId=24',
    '修改章纲',
    '请输入章节大纲',
    'chapters.24.chapter_outline',
  ],
  [
    'an entry of the private library',
    'private-library/private-library',
    '编辑',
    '例如：扮猪吃老虎',
    'libraryItems.1.name',
  ],
]
for (const [what, address, opener, field, path] of openSheets)
  test(`if ${what} is finished on another device while it is half typed here, the user can choose the finished one`, async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    await page.goto(`/#/pages/${address}`)
    await page.getByRole('button', { name: opener, exact: true }).first().tap()
    await page.getByPlaceholder(field).fill(onPhone)
    await setAppVisible(page, false)
    await service.set(path, onTablet)
    await setAppVisible(page, true)
    await tap(page, '显示')
    await expect(page.getByPlaceholder(field)).toHaveValue(onTablet)
  })

/** For each text: its page, the request that loads it, where the service keeps it, and the buttons that save it. */
const savedTexts: [string, string, [string, string], string, string[]][] = [
  [
    'chapter',
    'chapter-read/chapter-read?chapterId=24',
    ['chapter.php', 'detail'],
    'chapters.24.content',
    ['保存', '确定', '确定'],
  ],
  ['short story', 'short-story/short-story?id=3', ['novel.php', 'detail'], 'novels.3.content', ['保存']],
  [
    'chapter of a world',
    'world-story-chapter/world-story-chapter?id=574',
    ['worldview.php', 'get_chapter_detail'],
    'worldChapterTexts.574.content_text',
    ['保存', '确认保存', '我知道了'],
  ],
]
for (const [text, address, [file, action], path, buttons] of savedTexts)
  test(`a ${text} from another device can be restored, even if the user saves another text as soon as there is a connection`, async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    await page.goto(`/#/pages/${address}`)
    const editor = page.getByRole('textbox', { name: '正文' })
    await expect(editor).toBeVisible()
    await service.set(path, onTablet)
    await service.setNextReply({ file, action, drop: true })
    const lost = page.waitForEvent('requestfailed')
    for (const shown of [false, true]) await setAppVisible(page, shown)
    await lost
    await editor.fill(onPhone)
    await tap(page, ...buttons)
    await expect.poll(() => service.get(path)).toBe(onPhone)
    await tap(page, '历史', '换回此正文')
    await expect(editor).toHaveValue(onTablet)
  })

/** For each sheet: its page, the tabs or buttons that open it, and where the service keeps its text and the title. */
const sheets: [string, string, string[], string, string, string][] = [
  [
    'the details of a short story',
    'short-story/short-story?id=3',
    ['查看信息', '大纲'],
    '请输入故事主要情节',
    'novels.3.main_plot',
    'novels.3.title',
  ],
  [
    'the outline of a chapter',
    'chapter-read/chapter-read?chapterId=24',
    ['修改章纲'],
    '请输入章节大纲',
    'chapters.24.chapter_outline',
    'chapters.24.chapter_title',
  ],
  [
    'the outline of a chapter in a world',
    'world-story-chapter/world-story-chapter?id=574',
    ['/ 目标 3000 字'],
    '请输入章节大纲',
    'worldChapterTexts.574.outline',
    'worldChapters.574.title',
  ],
]
for (const [what, address, openers, field, text, title] of sheets)
  test(`the cursor in ${what} does not move if the service has removed a line break at the end`, async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    await page.goto(`/#/pages/${address}`)
    const opener = page.getByText(openers[0]!, { exact: true })
    await expect(opener).toBeVisible()
    await service.set(text, '江上有灯\n')
    await page.reload()
    await expect(opener).toBeVisible()
    await service.set(text, '江上有灯')
    await service.set(title, '第八盏灯')
    const [file, action] = title.startsWith('world')
      ? ['worldview.php', 'get_chapter_detail']
      : [title.startsWith('novels') ? 'novel.php' : 'chapter.php', 'detail']
    await service.setNextReply({ file, action, held: true })
    for (const name of openers) await page.getByText(name, { exact: true }).tap()
    const typed = page.getByPlaceholder(field)
    await typed.evaluate((area: HTMLTextAreaElement) => {
      area.focus()
      area.setSelectionRange(2, 2)
    })
    await service.release()
    await expect(page.locator('h1', { hasText: '第八盏灯' })).toBeVisible()
    await page.keyboard.type('没')
    await expect(typed).toHaveValue(/^江上没有灯/)
  })
