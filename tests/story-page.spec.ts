import type { Page } from '@playwright/test'
import { button, expect, signIn, tap, test, type Service } from './scene'

const run = { file: 'chapter.php', action: 'generate_short_story_stream' }
const save = { file: 'novel.php', action: 'update_short_story_content' }
const editor = (page: Page) => page.getByRole('textbox', { name: '短篇正文' })
const typed = '船上多了一张票。'

async function openStory(page: Page, service: Service, more = '') {
  await signIn(page, service)
  await page.goto(`/#/pages/short-story/short-story?id=3${more}`)
  await expect(page.getByRole('heading', { name: '最后一班渡轮' })).toBeVisible()
}

async function write(page: Page, text: string) {
  await editor(page).press('Control+End')
  await page.keyboard.insertText(text)
}

const generate = (page: Page) => tap(page, '重新生成', '跳过', '确定生成')

test('a story typed by hand stays on the page if the service refuses to save it', async ({
  page,
  service,
}) => {
  await service.set('novels.3.content', '')
  await openStory(page, service, '&write=1')
  await expect(editor(page)).toBeFocused()
  await page.keyboard.insertText('<b>你好</b>')
  await expect(page.getByText('实际字数 2 字')).toBeVisible()

  await service.setNextReply({ ...save, status: 400, body: { code: 400, msg: '正文包含敏感词' } })
  await tap(page, '返回')
  await expect(page.getByRole('dialog', { name: '未保存的修改' })).toBeVisible()
  await tap(page, '保存后离开')
  await expect(page.getByText('正文包含敏感词')).toBeVisible()
  await expect(editor(page)).toHaveValue('<b>你好</b>')

  await service.setNextReply({ ...save, held: true })
  await tap(page, '保存')
  await page.goBack()
  await tap(page, '保存后离开')
  await service.release()
  await expect(page).toHaveURL(/novels\/novels/)
  expect((await service.requests(save.file, save.action)).at(-1)!.body).toEqual({
    novel_id: '3',
    content: '<b>你好</b>',
  })
})

test('the AI tools are visible again after a save if the cursor is still in the text', async ({
  page,
  service,
}) => {
  await openStory(page, service)
  await write(page, typed)
  const tools = page.getByRole('toolbar', { name: '正文 AI 操作' })
  await expect(tools).toBeVisible()
  await service.setNextReply({ ...save, held: true })
  // On iPhones, the cursor stays in the text when the user taps a button. A normal click in this test would move the
  // focus to the button, so create the events of the tap by script.
  await button(page, '保存').evaluate((element: HTMLElement) => {
    element.click()
    element.dispatchEvent(new PointerEvent('pointerup', { bubbles: true }))
  })
  await expect(tools).toBeHidden()
  await service.release()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(tools).toBeVisible()
})

test('AI writes a whole story from its plan, and the text stays unsaved until the user saves it', async ({
  page,
  service,
}) => {
  await service.set('novels.3.content', '')
  await service.set('novels.3.target_words', null)
  await openStory(page, service)
  // This story was begun without a plan, so its target length is missing.
  await tap(page, '生成正文')
  await page.getByLabel('目标字数').fill('8000')
  await tap(page, '保存修改')
  await expect(page.getByText('保存成功')).toBeVisible()
  await page.getByLabel('目标字数').fill('9000')
  await tap(page, '关闭')
  await tap(page, '生成正文', '关闭')
  await tap(page, '生成正文', '跳过')
  await expect(page.getByText('有未保存的修改，AI只使用已保存的内容')).toBeVisible()
  await expect(page.getByText('生成一旦开始后将不予退还生成失败字数')).toBeVisible()
  await tap(page, '确定生成')
  await expect(page.getByText('节奏克制，结尾留有余味')).toBeVisible()
  const text = await editor(page).inputValue()
  expect(text).not.toContain('\uFFFD')
  const words = text.replace(/\s/g, '').length
  await expect(page.getByRole('dialog', { name: '故事创作完成' })).toContainText(`共 ${words} 字`)
  await tap(page, '知道了')
  await expect(page.getByText(`实际字数 ${words} 字`)).toBeVisible()

  const [request] = await service.requests(run.file, run.action)
  expect(request!.body).toMatchObject({
    novel_id: '3',
    target_words: 8000,
    category: '悬疑',
    protagonists: [{ name: '阿满' }],
    private_library: { scenarios: [], styles: [], vocabs: [], memes: [] },
    public_library_ids: [],
  })
  await tap(page, '返回')
  await expect(page.getByRole('dialog', { name: '未保存的修改' })).toBeVisible()
})

test('if AI fails to write a new text for a story, the unsaved text of the user is not lost, even if the user is sent to the shop to buy credits', async ({
  page,
  service,
}) => {
  await openStory(page, service)
  await write(page, typed)
  await tap(page, '重新生成', '跳过')
  await expect(button(page, '确定生成')).toBeVisible()
  await page.context().setOffline(true)
  await tap(page, '确定生成')
  await expect(page.getByText('您的网络遇到问题，请刷新后重试')).toBeVisible()
  await page.context().setOffline(false)
  await service.setNextReply({ ...run, body: ['event: error\n', { message: '服务繁忙' }] })
  await generate(page)
  await expect(page.getByText('服务繁忙')).toBeVisible()
  await expect(editor(page)).toHaveValue(new RegExp(`${typed}$`))

  await service.setNextReply({ ...run, status: 402, body: { code: 402, msg: '字数不足，请购买字包' } })
  await generate(page)
  await expect(page.getByText('字数不足,请前往VIP中心购买字包')).toBeVisible()
  await expect(page).toHaveURL(/vip\/vip/)

  await page.goto('about:blank')
  await page.goto('/#/pages/short-story/short-story?id=3')
  await tap(page, '恢复')
  await expect(editor(page)).toHaveValue(new RegExp(`${typed}$`))
  await tap(page, '保存')
  await expect(page.getByText('保存成功')).toBeVisible()
  await tap(page, '返回')
  await expect(page).toHaveURL(/novels\/novels/)
})

test('after an interrupted generation the user can save the partial text, or bring back the old one', async ({
  page,
  service,
}) => {
  await openStory(page, service)
  const old = await editor(page).inputValue()
  const part = '雨停了，渡口只剩一盏灯。'
  await service.setNextReply({ ...run, body: [{ chunk: part }, 1000, { chunk: '灯' }], cut: 1 })
  await generate(page)
  await expect(page.getByRole('dialog')).toContainText('写好的正文会出现在“历史”中')
  await tap(page, '我知道了')
  await expect(editor(page)).toHaveValue(part)
  await tap(page, '重新生成', '再等等')
  expect(await service.requests(run.file, run.action)).toHaveLength(1)
  await tap(page, '保存')
  await expect(page.getByText('保存成功')).toBeVisible()
  expect((await service.requests(save.file, save.action))[0]!.body.content).toBe(part)

  await tap(page, '历史', '换回此正文')
  await expect(editor(page)).toHaveValue(old)
})
