import type { Page } from '@playwright/test'
import { answerDialog } from './creation'
import { button, expect, timeoutAfterSuccess, signIn, tap, test } from './scene'

const form = '/#/pages/chapter-edit/chapter-edit'
const file = 'chapter.php'
const run = { file, action: 'generate_content_stream' }
const editor = (page: Page) => page.getByRole('textbox', { name: '章节内容' })

/** Asks the writing assistant for advice, and opens the chapter page to have the chapter rewritten accordingly. */
async function followAdvice(page: Page) {
  await button(page, '写作助手').tap()
  await page.getByText('接下来怎么写').tap()
  await button(page, '查看字包消耗').tap()
  await button(page, '确认生成').tap()
  await page.getByText('方向一').tap()
  await button(page, '按此建议重生成本章').tap()
}

test.beforeEach(({ page, service }) => signIn(page, service))

test('the form for editing a chapter can be reloaded after a failure, and shows the new text after AI has rewritten the chapter on another page', async ({
  page,
  service,
}) => {
  // This test is slow: it opens two pages, and AI writes several texts, one of them a whole chapter.
  test.slow()
  await service.set('chapters.24.content', '第一行\r\n第二行')
  await service.setNextReply({ file, action: 'detail', body: { code: 500, msg: '服务繁忙' } })
  await page.goto(`${form}?id=24`)
  await expect(page.getByText('加载失败')).toBeVisible()
  await expect(button(page, '保存')).toBeDisabled()
  await button(page, '重新加载').tap()
  await expect(editor(page)).toHaveValue('第一行\n第二行')
  const preview = page.getByText('内容预览')
  await expect(preview).toBeVisible()
  await page.getByText('AI智能生成').hover()
  await page.mouse.wheel(0, 1000)
  await expect(preview).toBeInViewport({ ratio: 1 })
  // A tap gets lost while the page is still scrolling, so wait until it has reached its end.
  const distanceToEnd = () =>
    preview.evaluate((element) => {
      const scroller = element.closest('.page-frame__scroller')!
      return Math.round(scroller.scrollHeight - scroller.clientHeight - scroller.scrollTop)
    })
  await expect.poll(distanceToEnd).toBeLessThan(2)

  await editor(page).fill('只写在表单里的一句')
  await followAdvice(page)
  await button(page, '跳过').tap()
  await answerDialog(page, '按所选审查建议重新生成整章', '确定')
  await button(page, '确认生成').tap()
  await expect(page.getByText('章节情报已更新')).toBeVisible()
  await button(page, '关闭').last().tap()
  await expect(page.getByText('章节情报已更新')).toBeHidden()
  await button(page, '历史').tap()
  await expect(page.getByRole('dialog').getByText('只写在表单里的一句')).toBeVisible()
  await button(page, '关闭').last().tap()
  await button(page, '保存').last().tap()
  await answerDialog(page, '保存提示', '确定')
  await answerDialog(page, '选择分卷', '确定')
  await expect(page.getByText('保存成功')).toBeVisible()
  const [saved] = await service.requests(file, 'save_content')
  await button(page, '返回').last().tap()
  await expect(page.getByText('编辑章节')).toBeInViewport()
  await expect(editor(page)).toHaveValue(saved!.body.content)

  await service.setNextReply({ file, action: 'save_content', body: { code: 400, msg: '内容违规' } })
  await button(page, '保存').tap()
  await expect(page.getByText('内容违规')).toBeVisible()
})

test('after its text was changed on the chapter page, the chapter form shows the new text and keeps its unsaved title', async ({
  page,
  service,
}) => {
  await service.set('volumes', {})
  await page.goto(`${form}?id=24`)
  await page.getByLabel('章节标题').fill('断桥以后')
  await editor(page).fill('只写在表单里的一句')
  await followAdvice(page)
  await button(page, '关闭').tap()
  const workbench = page.getByRole('textbox', { name: '章节正文' })
  await expect(workbench).toHaveValue('只写在表单里的一句')
  await workbench.fill('在工作台写的一页')
  await page.goBack()
  await button(page, '保存后离开').tap()
  await answerDialog(page, '保存提示', '确定')
  await expect(workbench).toHaveCount(0)
  await expect(editor(page)).toHaveValue('在工作台写的一页')

  await button(page, '保存').tap()
  await expect(editor(page)).toHaveCount(0)
  expect(await service.get('chapters.24')).toMatchObject({
    chapter_title: '断桥以后',
    content: '在工作台写的一页',
  })
})

test('deleting a chapter on the chapter page also closes the form in which it was edited', async ({
  page,
}) => {
  await page.goto(`${form}?id=24`)
  await followAdvice(page)
  await button(page, '关闭').tap()
  await button(page, '删除章节').tap()
  await button(page, '确认删除').tap()
  await expect(page.getByText('删除成功')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('章节列表')).toBeVisible()
  await expect(page.locator('[data-page]')).toHaveCount(1)
})

test('a new chapter is created only once, even if the reply was lost and the app restarted', async ({
  page,
  service,
}) => {
  await page.goto(`${form}?novelId=1`)
  for (const [missing, label, text] of [
    ['请输入章节序号', '章节序号', '第25章'],
    ['请输入章节标题', '章节标题', '无人应答的门 '],
  ] as const) {
    await button(page, '保存').tap()
    await expect(page.getByText(missing)).toBeVisible()
    await page.getByLabel(label).fill(text)
  }
  await editor(page).fill('第一稿')
  await service.setNextReply({ file, action: 'create', lose: true })
  await service.setNextReply({ file, action: 'list', status: 502 })
  await button(page, '保存').tap()
  await expect(page.getByText('保存失败')).toBeVisible()
  // The phone closes the app, and the user starts it again.
  await page.goto('about:blank')
  await page.goto(`${form}?novelId=1`)
  await button(page, '恢复').tap()
  await editor(page).fill('第二稿')
  await button(page, '保存').tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(editor(page)).toHaveCount(0)
  expect(await service.requests(file, 'create')).toHaveLength(1)
  const [saved] = await service.requests(file, 'save_content')
  expect(saved!.body).toMatchObject({ chapter_num: '25', content: '第二稿' })
  await page.goto('/#/pages/novel-detail/novel-detail?id=1')
  await expect(page.getByText('第25章 无人应答的门')).toHaveCount(1)
})

test('a new chapter does not overwrite an earlier one with the same title whose creation got no reply', async ({
  page,
  service,
}) => {
  const write = async (number: string, text: string) => {
    await page.getByLabel('章节序号').fill(number)
    await page.getByLabel('章节标题').fill('番外')
    await editor(page).fill(text)
  }
  const openAgain = async (choice: string) => {
    await page.goto('about:blank')
    await page.goto(`${form}?novelId=1`)
    await answerDialog(page, '有上次未保存的内容', choice)
  }
  await page.goto(`${form}?novelId=1`)
  await write('25', '灯下')
  await service.setNextReply({ file, action: 'create', ...timeoutAfterSuccess })
  await service.setNextReply({ file, action: 'list', status: 502 })
  await button(page, '保存').tap()
  await expect(page.getByText('保存失败')).toBeVisible()

  await openAgain('取消')
  await write('26', '船上')
  await openAgain('恢复')
  await button(page, '保存').tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  const sent = await service.requests(file, 'create')
  expect(sent.map(({ body }) => body.content)).toEqual(['灯下', '船上'])
  expect(await service.requests(file, 'save_content')).toEqual([])
})

test('a text written by AI is added to the typed one, and both are still there after going back or leaving to buy credits', async ({
  page,
  service,
}) => {
  await page.goto(`${form}?novelId=1`)
  await page.getByLabel('章节标题').fill('无人应答的门')
  await editor(page).fill('开头。')
  await service.setNextReply({ ...run, held: true })
  await button(page, '生成章节内容').tap()
  await editor(page).press('Control+End')
  const input = await page.context().newCDPSession(page)
  await input.send('Input.imeSetComposition', { text: '门外', selectionStart: 2, selectionEnd: 2 })
  await service.release()
  await expect(page.getByText('生成成功')).toBeVisible()
  await expect(editor(page)).toHaveValue(/^开头。门外[^]{700}/)
  const written = await editor(page).inputValue()

  await page.goBack()
  await answerDialog(page, '当前内容未保存,确定要退出吗？', '取消')
  await button(page, '自定义提示生成').tap()
  const prompt = page.getByPlaceholder('请描述你希望AI生成的章节内容...')
  await prompt.fill('写一场雨')
  // The stream ends without its last event. The service may still finish the text and charge for it.
  await service.setNextReply({ ...run, body: [] })
  await button(page, '生成').tap()
  await expect(page.getByText('未收到完整的生成结果')).toBeVisible()
  await button(page, '自定义提示生成').tap()
  await service.setNextReply({ ...run, body: [{ error: '余额不足' }] })
  await button(page, '生成').tap()
  await answerDialog(page, '上次没有收到结果', '仍要生成')
  await answerDialog(page, '字包余额不足', '去开通')
  await expect(editor(page)).toHaveCount(0)

  await page.goto(`${form}?novelId=1`)
  await answerDialog(page, '有上次未保存的内容', '恢复')
  await expect(editor(page)).toHaveValue(written)
  await button(page, '自定义提示生成').tap()
  await expect(prompt).toHaveValue('写一场雨')
  await button(page, '生成').tap()
  await answerDialog(page, '上次没有收到结果', '仍要生成')
  await expect(page.getByText('生成成功')).toBeVisible()
  await button(page, '自定义提示生成').tap()
  await expect(prompt).toHaveValue('')
})

test('a text that AI adds to the end of a long chapter is visible at once', async ({ page, service }) => {
  await service.set('chapters.24.content', Array(60).fill('渡口的守灯人数着船。').join('\n\n'))
  await page.goto(`${form}?id=24&novelId=1`)
  const height = await editor(page).evaluate((field) => field.scrollHeight)
  await button(page, '生成章节内容').tap()
  await expect(page.getByText('生成成功')).toBeVisible()
  await expect
    .poll(() => editor(page).evaluate((field) => field.scrollTop + field.clientHeight))
    .toBeGreaterThan(height + 100)
})

test('the page does not scroll when the user adds a line to a short chapter with the button 换行', async ({
  page,
  service,
}) => {
  await service.set('chapters.24.content', '渡口的灯。')
  await page.goto(`${form}?id=24`)
  await page.getByText('内容预览').scrollIntoViewIfNeeded()
  const lineBreak = button(page, '换行')
  const before = await lineBreak.boundingBox()
  await lineBreak.tap()
  await expect(editor(page)).toHaveValue('渡口的灯。\n')
  expect(await lineBreak.boundingBox()).toEqual(before)
})

test('in a long chapter, the buttons 换行 and 缩进 only scroll the text if the user is at its end', async ({
  page,
  service,
}) => {
  await service.set('chapters.24.content', Array(60).fill('渡口的守灯人数着船。').join('\n\n'))
  await page.goto(`${form}?id=24`)
  const position = () => editor(page).evaluate((field) => field.scrollTop)
  await editor(page).evaluate((field) => (field.scrollTop = 1000))
  const middle = await position()
  await tap(page, '换行', '缩进')
  await expect(editor(page)).toHaveValue(/。\n {2}$/)
  expect(await position()).toBe(middle)
  // The browser then leaves a few pixels below the caret.
  for (const key of ['Control+End', 'Enter']) await editor(page).press(key)
  const end = await position()
  await tap(page, '换行')
  await expect.poll(position).toBeGreaterThan(end)
})
