import type { Page } from '@playwright/test'
import { logIn } from './log-in'
import { button, expireLogin, expect, signIn, tap, test } from './scene'
import { setAppVisible } from './show-app'

const comment = (page: Page) => page.getByPlaceholder('写下你的评论...')
const typedText = '他没有回头，却把灯留给了我。'

/** Restarts the app, and opens a page. */
async function start(page: Page, address: string) {
  await page.goto('about:blank')
  await page.goto(`/#/pages/${address}`)
}

test('an unsent comment is restored after the login has expired, but only for the user who typed it', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const openComments = async () => {
    await start(page, 'story-detail/story-detail?id=1')
    await button(page, '评论').tap()
  }
  await openComments()
  await comment(page).fill(typedText)
  await expireLogin(page, service)
  await button(page, '发送').tap()
  await expect(page.getByText('登录已过期')).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL(/index\/index/)

  for (const [user, found] of [
    ['13900000000', ''],
    ['13800000000', typedText],
  ]) {
    await start(page, 'login/login')
    await logIn(page, user)
    await expect(page).toHaveURL(/index/)
    await openComments()
    await expect(comment(page)).toHaveValue(found!)
  }
})

test('a comment that is still being sent when its page is closed does not return to the input field', async ({
  page,
  service,
}) => {
  const add = { file: 'worldview.php', action: 'add_story_comment' }
  await signIn(page, service)
  await start(page, 'world-stories/world-stories?id=1')
  const openComments = async () => {
    await page.locator('li button').first().tap()
    await button(page, '评论').tap()
  }
  await openComments()
  await comment(page).fill(typedText)
  await service.setNextReply({ ...add, held: true })
  await button(page, '发送').tap()
  await page.goBack()
  await expect(comment(page)).toBeHidden()
  await page.goBack()
  await openComments()
  await expect(page.getByRole('article').filter({ hasText: typedText })).toHaveCount(0)
  await expect(button(page, '发送中')).toBeDisabled()
  await service.release()
  await expect(comment(page)).toHaveValue('')

  await start(page, 'world-stories/world-stories?id=1')
  await openComments()
  await expect(page.getByRole('article').filter({ hasText: typedText })).toHaveCount(1)
  await expect(comment(page)).toHaveValue('')
})

const sheets: [string, string, string[], string, string][] = [
  [
    'the outline of a chapter',
    'chapter-read/chapter-read?chapterId=24',
    ['修改章纲'],
    '请输入章节大纲',
    '取消',
  ],
  [
    'a scene in the private library',
    'private-library/private-library',
    ['+ 新增桥段配置'],
    '描述这个桥段的具体内容',
    '取消',
  ],
  [
    'a preset in the private library',
    'private-library/private-library',
    ['预设', '+ 新建预设'],
    '请输入预设介绍',
    '返回',
  ],
]
for (const [what, address, openers, field, discard] of sheets)
  test(`a draft of ${what} survives going back, closing its sheet and a restart, until the user taps ${discard}`, async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    const typed = page.getByPlaceholder(field)
    const open = async () => {
      await start(page, address)
      for (const name of openers) await page.getByText(name, { exact: true }).last().tap()
    }
    await open()
    const before = await typed.inputValue()
    await typed.fill(typedText)
    await page.goBack()
    await expect(typed).toBeHidden()

    for (const leave of ['关闭', discard]) {
      await open()
      await expect(typed).toHaveValue(typedText)
      await button(page, leave).last().tap()
      await expect(typed).toBeHidden()
    }
    await open()
    await expect(typed).toHaveValue(before)
  })

const refusals = [
  {
    what: 'a section of an outline',
    address: 'novel-detail/novel-detail?id=1&tab=outline',
    opener: '修改故事背景设定',
    call: { file: 'novel.php', action: 'update' },
    again: ['确定', '保存'],
  },
  {
    what: 'the outline of a chapter',
    address: 'chapter-read/chapter-read?chapterId=24',
    opener: '修改章纲',
    call: { file: 'chapter.php', action: 'update_outline' },
    again: ['知道了', '确认保存'],
  },
  {
    what: 'the outline of a chapter in a world',
    address: 'world-story-chapter/world-story-chapter?id=574',
    opener: '目标',
    call: { file: 'worldview.php', action: 'save_chapter_content' },
    again: ['我知道了', '保存'],
  },
  {
    what: 'a character',
    address: 'novel-detail/novel-detail?id=1&tab=characters',
    opener: '新增配角',
    call: { file: 'character.php', action: 'create' },
    again: ['保存'],
  },
]
for (const { what, address, opener, call, again } of refusals)
  test(`the text of ${what} is kept if the service refuses it`, async ({ page, service }) => {
    await signIn(page, service)
    await start(page, address)
    await page.getByRole('button', { name: opener }).tap()
    const typed = page.getByRole('dialog').getByRole('textbox').first()
    await typed.fill(typedText)
    await service.setNextReply({ ...call, body: { code: 400, msg: '内容需要修改' } })
    const tap = (name: string) =>
      page.getByRole('dialog').getByRole('button', { name, exact: true }).last().tap()
    await tap(again.at(-1)!)
    await expect(page.getByText('内容需要修改')).toBeVisible()
    // Seeing the text is not enough: it would also be visible while the sheet closes. Saving a second time proves
    // that the sheet has stayed open.
    for (const name of again) await tap(name)
    await expect(typed).toBeHidden()
    const [, second] = await service.requests(call.file, call.action)
    expect(JSON.stringify(second)).toContain(typedText)
  })

const editors: [string, string, string, string][] = [
  ['chapter', 'chapter-read/chapter-read?chapterId=24', '章节正文', 'chapters.24.content'],
  ['short story', 'short-story/short-story?id=3', '短篇正文', 'novels.3.content'],
  [
    'chapter of a world',
    'world-story-chapter/world-story-chapter?id=574',
    '章节正文',
    'worldChapterTexts.574.content_text',
  ],
]
for (const [text, address, field, path] of editors)
  test(`a ${text} that was saved on another device is offered when the app returns, and does not get lost if the user saves an older one`, async ({
    page,
    service,
  }) => {
    const editor = page.getByRole('textbox', { name: field })
    const returnToApp = async () => {
      for (const shown of [false, true]) await setAppVisible(page, shown)
    }
    await signIn(page, service)
    await start(page, address)
    await expect(editor).toBeVisible()
    await service.set(path, '在平板上写的。')
    await returnToApp()
    await tap(page, '显示')
    await expect(editor).toHaveValue('在平板上写的。')

    await editor.fill('在手机上写的。')
    await service.set(path, '在平板上改过的。')
    await returnToApp()
    await tap(page, '取消')
    await expect(editor).toHaveValue('在手机上写的。')
    await returnToApp()
    await expect(button(page, '显示')).toBeHidden()
    await tap(page, '历史')
    await expect(page.getByText('在平板上改过的。')).toBeVisible()
  })

for (const [text, address, field] of editors.slice(0, 2))
  test(`a user who returns to a ${text} with an expired login can go on writing`, async ({
    page,
    service,
  }) => {
    const editor = page.getByRole('textbox', { name: field })
    await signIn(page, service)
    await start(page, address)
    await editor.fill('')
    await expireLogin(page, service)
    await setAppVisible(page, false)
    const refusal = page.waitForResponse(/action=detail/)
    await setAppVisible(page, true)
    expect((await refusal).status()).toBe(401)
    await editor.pressSequentially(typedText, { delay: 50 })
    await expect(editor).toBeFocused()
    await expect(editor).toHaveValue(typedText)
  })
