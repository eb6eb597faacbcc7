import type { Page } from '@playwright/test'
import { button, expect, signIn, tap, test, type Service } from './scene'

const file = 'writing_workbench.php'
const editor = (page: Page) => page.getByRole('textbox', { name: '章节正文' })
const tools = (page: Page) => page.getByRole('toolbar', { name: '正文 AI 操作' })
const balance = async (page: Page) => {
  const reply = await page.request.get('/__service/get?path=users.1.word_count')
  return (await reply.json()).value
}

async function openChapter(page: Page, service: Service, content: string) {
  await signIn(page, service)
  await service.set('chapters.24.content', content)
  await page.goto('/#/pages/chapter-read/chapter-read?chapterId=24')
  await expect(editor(page)).toBeVisible()
}

/** Selects a passage in the editor. With `caret`, puts the caret behind it instead. */
async function select(page: Page, words: string, caret = false) {
  await editor(page).evaluate(
    (field: HTMLTextAreaElement, [words, caret]) => {
      const start = field.value.indexOf(words as string)
      const end = start + (words as string).length
      field.focus()
      field.setSelectionRange(caret ? end : start, end)
    },
    [words, caret],
  )
}

test('a selected passage is corrected at a price of one credit per character, and the correction can be undone', async ({
  page,
  service,
}) => {
  const text = '他走到桥边。今天天气很好，沈渡想。'
  await openChapter(page, service, text)
  await select(page, '今天天气很好')
  await expect(tools(page).getByRole('button')).toHaveText(['AI 纠错', 'AI 改写', 'AI 审查'])
  await tap(page, 'AI 纠错')
  await expect(page.getByText('按选区预扣 6 字包，完成后按结果字数结算。')).toBeVisible()
  const wrong = { key: 'k', billing: 'actual', price_words: 5, balance: 900 }
  await service.setNextReply({ file, action: 'quote', body: { code: 200, data: wrong } })
  await tap(page, '查看字包消耗')
  await expect(page.getByText('当前服务未返回按选中字数计费的报价')).toBeVisible()

  await tap(page, '查看字包消耗', '确认生成')
  await expect(page.locator('mark')).toHaveText(['很', '真'])
  await tap(page, '采用纠错结果')
  await expect(editor(page)).toHaveValue(text.replace('很好', '真好'))
  await expect(page.getByText('(已修改)')).toBeVisible()
  await tap(page, '写作助手', '撤销上次应用')
  await expect(editor(page)).toHaveValue(text)

  await editor(page).press('End')
  await expect(tools(page).getByRole('button')).toHaveText(['✦ 从这里续写'])
  await button(page, '复制正文').focus()
  await expect(tools(page)).toBeHidden()
})

test('an AI text arrives although its first request was lost and the service is slow, and is charged only once', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await openChapter(page, service, '他走了。')
  const before = await balance(page)
  await select(page, '他走了。', true)
  await tap(page, '✦ 从这里续写', '300 字', '查看字包消耗')
  await service.setNextReply({ file, action: 'generate', drop: true })
  await tap(page, '确认生成')
  await expect(page.getByText('正在查询本次提交的结果…')).toBeVisible()
  // The back button does not close the sheet while it waits for a result.
  await page.goBack()
  await page.clock.runFor(10_000)
  await expect(page.getByText('服务端尚未开始生成。')).toBeVisible()
  expect(await balance(page)).toBe(before)

  await service.set('assistantPolls', 2)
  await tap(page, '查看上次提交的结果')
  await expect(page.getByText('正在查询本次提交的结果…')).toBeVisible()
  await page.clock.runFor(10_000)
  await expect(page.getByText('候选正文')).toBeVisible()
  await tap(page, '插入此处')
  await expect(editor(page)).toHaveValue(/^他走了。\n\n[^\n]/)
  const keys = (await service.requests(file, 'generate')).map(({ body }) => body.key)
  expect(new Set(keys).size).toBe(1)
  expect(before - (await balance(page))).toBeLessThanOrEqual(300)
})

test('the user chooses one of several AI suggestions for the plot, and AI writes the chapter again with it', async ({
  page,
  service,
}) => {
  await openChapter(page, service, '他走了。')
  await tap(page, '写作助手')
  await page.getByText('接下来怎么写').tap()
  await tap(page, '查看字包消耗')
  await expect(page.getByText('本次消耗')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('本次消耗')).toBeHidden()
  await tap(page, '查看字包消耗', '确认生成')
  await expect(page.getByText('3 条')).toBeVisible()
  await page.getByText('方向二').tap()
  await expect(page.getByText('2 / 3')).toBeVisible()
  await tap(page, '按此建议重生成本章')
  await expect(page.getByText('选择私有库配置')).toBeVisible()
  await tap(page, '跳过')
  await expect(page.getByText('按所选审查建议重新生成整章。')).toBeVisible()
  await tap(page, '确定', '确认生成')
  await expect(page.getByText('章节情报已更新')).toBeVisible()
  const [run] = await service.requests('chapter.php', 'generate_content_stream')
  expect(run!.body.assistant_advice).toContain('守了十年的灯')
})

test('instructions for the assistant are still there after another task was opened or the assistant was closed, and the user can change them after the result has arrived', async ({
  page,
  service,
}) => {
  await openChapter(page, service, '他走了。')
  const openTask = () => page.getByRole('button', { name: /接下来怎么写/ }).tap()
  const instructions = page.getByRole('textbox', { name: /^补充要求/ })
  await tap(page, '写作助手')
  await openTask()
  await instructions.fill('让冲突升级，先不揭晓身份')
  // The user looks at another task, and then returns to the text for a moment.
  await tap(page, '上一步')
  await page.getByRole('button', { name: /联网查资料/ }).tap()
  await tap(page, '上一步', '关闭写作助手', '写作助手')
  await openTask()
  await tap(page, '查看字包消耗', '确认生成')
  await expect(page.getByText('3 条')).toBeVisible()
  await tap(page, '上一步')
  await openTask()
  await expect(instructions).toHaveValue('让冲突升级，先不揭晓身份')
  const [quote] = await service.requests(file, 'quote')
  expect(quote!.body.guidance).toBe('让冲突升级，先不揭晓身份')

  await tap(page, '关闭写作助手', '写作助手')
  await openTask()
  await expect(instructions).toHaveValue('')
})

test('instructions that the user has changed while a result was missing are still there after the result was read', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await openChapter(page, service, '他走了。')
  const openTask = () => page.getByRole('button', { name: /接下来怎么写/ }).tap()
  const instructions = page.getByRole('textbox', { name: /^补充要求/ })
  await tap(page, '写作助手')
  await openTask()
  await instructions.fill('让冲突升级')
  await service.setNextReply({ file, action: 'generate', drop: true })
  await tap(page, '查看字包消耗', '确认生成')
  await expect(page.getByText('正在查询本次提交的结果…')).toBeVisible()
  await page.clock.runFor(10_000)
  await expect(page.getByText('服务端尚未开始生成。')).toBeVisible()
  await instructions.fill('让船长先说话')
  await tap(page, '查看上次提交的结果')
  await expect(page.getByText('3 条')).toBeVisible()
  await tap(page, '关闭写作助手', '写作助手')
  await openTask()
  await expect(instructions).toHaveValue('让船长先说话')
})

test('instructions for the assistant are still there after the user has left the page to buy credits', async ({
  page,
  service,
}) => {
  await openChapter(page, service, '他走了。')
  await service.set('users.1.word_count', 0)
  const openTask = () => page.getByRole('button', { name: /接下来怎么写/ }).tap()
  const instructions = page.getByRole('textbox', { name: /^补充要求/ })
  await tap(page, '写作助手')
  await openTask()
  await instructions.fill('让冲突升级，先不揭晓身份')
  // The service may already refuse to tell the price.
  await service.setNextReply({ file, action: 'quote', body: { code: 402, msg: '字包不足，请购买字包' } })
  await tap(page, '查看字包消耗', '取消', '查看字包消耗', '确认生成', '去开通')
  await expect(page).toHaveURL(/vip\/vip/)
  await expect(editor(page)).toBeHidden()
  await page.goto('/#/pages/chapter-read/chapter-read?chapterId=24')
  await tap(page, '写作助手')
  await openTask()
  await expect(instructions).toHaveValue('让冲突升级，先不揭晓身份')
})

// Long chapters are edited in another kind of text field.
for (const [chapter, lines] of [
  ['a chapter', 1],
  ['a long chapter', 1200],
] as const)
  test(`in ${chapter}, the AI toolbar stays visible while an input method is composing a word, and AI can continue the text behind this word`, async ({
    page,
    service,
  }) => {
    await openChapter(page, service, `${'渡口的守灯人数着船。\n'.repeat(lines)}他走了。`)
    await editor(page).press('Control+End')
    await page.keyboard.press('Shift+ArrowLeft')
    await expect(button(page, 'AI 纠错')).toBeVisible()
    const input = await page.context().newCDPSession(page)
    await input.send('Input.imeSetComposition', { text: '，雨停', selectionStart: 3, selectionEnd: 3 })
    await expect(tools(page).getByRole('button')).toHaveText(['✦ 从这里续写'])
    await tap(page, '✦ 从这里续写', '300 字', '查看字包消耗')
    await expect(button(page, '确认生成')).toBeVisible()
    const [quote] = await service.requests(file, 'quote')
    expect(quote!.body.context).toMatch(/他走了，雨停$/)
  })

test('with an open keyboard, the AI toolbar does not cover the line that the user is writing', async ({
  page,
  service,
}) => {
  await openChapter(page, service, '他走了。\n'.repeat(40))
  await page.setViewportSize({ width: 390, height: 500 })
  await editor(page).press('Control+End')
  await page.keyboard.insertText('雨停了。')
  const [text, bar] = await Promise.all([editor(page).boundingBox(), tools(page).boundingBox()])
  expect(bar!.y).toBeGreaterThanOrEqual(text!.y + text!.height)
})

test('in a long chapter, exactly the selected text is corrected', async ({ page, service }) => {
  const line = '渡口的守灯人🌧️。\n\n'
  await openChapter(page, service, `${line.repeat(1200)}今天天气很好。`)
  await editor(page).press('Control+End')
  for (let step = 0; step < 7; step++) await page.keyboard.press('Shift+ArrowLeft')
  await tap(page, 'AI 纠错')
  await expect(page.getByText('已选中 7 字')).toBeVisible()
  await tap(page, '查看字包消耗', '确认生成', '采用纠错结果')
  await expect(editor(page)).toContainText('今天天气真好。')
})

// Long chapters are edited in another kind of text field.
for (const [chapter, lines] of [
  ['a chapter', 60],
  ['a long chapter', 1200],
] as const)
  test(`when the assistant continues ${chapter} at its end, the user sees the new text`, async ({
    page,
    service,
  }) => {
    await openChapter(page, service, Array(lines).fill('渡口的守灯人数着船。').join('\n\n'))
    await editor(page).press('Control+End')
    const height = await editor(page).evaluate((field) => field.scrollHeight)
    await tap(page, '✦ 从这里续写', '300 字', '查看字包消耗', '确认生成', '插入此处')
    await expect
      .poll(() => editor(page).evaluate((field) => field.scrollTop + field.clientHeight))
      .toBeGreaterThan(height + 200)
  })

test('in a long chapter, the lines on the screen do not move when the assistant changes the text', async ({
  page,
  service,
}) => {
  const line = (number: number) => `第${number}段。${'渡口的守灯人数着船，雨落在旧木板上。'.repeat(6)}`
  const text = Array.from({ length: 270 }, (_, number) => line(number)).join('\n\n')
  await openChapter(page, service, text.replace('第143段。', '第143段。今天天气很好。'))
  /** Selects a passage, and returns its distance from the top of the screen in pixels. */
  const find = (words: string) =>
    editor(page).evaluate((field, words) => {
      const nodes = document.createTreeWalker(field, NodeFilter.SHOW_TEXT)
      while (!nodes.nextNode()!.textContent!.includes(words));
      const node = nodes.currentNode
      const start = node.textContent!.indexOf(words)
      field.focus({ preventScroll: true })
      getSelection()!.setBaseAndExtent(node, start, node, start + words.length)
      return getSelection()!.getRangeAt(0).getBoundingClientRect().top
    }, words)
  const scrollTo = async (words: string) => {
    const top = await find(words)
    await editor(page).evaluate((field, top) => field.scrollBy(0, top - 400), top)
    return find(words)
  }

  // The editor renders a long text block by block. Wait for all blocks, because this test needs two of them: 第143段 is
  // the last paragraph of one block, and 第150段 is in the next.
  await expect(editor(page).locator('.later')).toHaveCount(0)
  const place = await scrollTo('今天天气很好')
  await tap(page, 'AI 纠错', '查看字包消耗', '确认生成', '采用纠错结果')
  await expect(editor(page)).toContainText('今天天气真好')
  expect(await find('第143段')).toBeCloseTo(place, 0)

  await page.keyboard.press('ArrowRight')
  await tap(page, '✦ 从这里续写', '300 字', '查看字包消耗', '确认生成', '插入此处')
  await expect(editor(page)).not.toContainText('第143段。今天')
  expect(await find('第143段')).toBeCloseTo(place, 0)
  const later = await scrollTo('第150段')
  await tap(page, '写作助手', '撤销上次应用')
  await expect(editor(page)).toContainText('第143段。今天')
  expect(await find('第150段')).toBeCloseTo(later, 0)
})
