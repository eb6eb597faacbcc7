import type { Locator, Page } from '@playwright/test'
import { holdStream } from './creation'
import {
  button,
  expireLogin,
  expect,
  errorAfterSuccess,
  timeoutAfterSuccess,
  signIn,
  tap,
  test,
  type Service,
} from './scene'

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
/**
 * Lets the AI write the next step. The user confirms the price twice: on the page, and in the quote of the service.
 */
const generate = (page: Page, what: string) => tap(page, `下一步：生成${what}`, '确定继续', '确认生成')
const notice = (page: Page) => page.getByRole('dialog', { name: '提示' })

async function openOutline(page: Page, novel = 1) {
  await page.goto('about:blank')
  await page.goto(`/#/pages/novel-detail/novel-detail?id=${novel}&tab=outline`)
}

async function start(page: Page, service: Service, novel = 1) {
  await signIn(page, service)
  await openOutline(page, novel)
}

/** Opens the wizard, and fills in the background and one character without AI. */
async function planByHand(page: Page, service: Service) {
  await start(page, service)
  await tap(page, '重新生成大纲', '我已有故事背景，点击直接填写')
  await field(page, '故事背景设定').fill('江边小镇')
  await tap(page, '我已有角色，点击直接填写')
  await button(page, '+ 新增').first().tap()
  await page.getByPlaceholder('请输入姓名').fill('林远')
  await tap(page, '保存')
}

test('the AI writes an outline step by step, and it is saved with its characters', async ({
  page,
  service,
}) => {
  await start(page, service, 25)
  await tap(page, '生成大纲')
  await page.getByLabel('章节数').fill('9')
  await tap(page, '下一步：生成故事背景')
  await expect(notice(page)).toContainText('请输入有效的章节数（10-10000）')
  await tap(page, '确定')
  await page.getByLabel('章节数').fill('200')
  await tap(page, '下一步：生成故事背景')
  await expect(notice(page)).toContainText('AI生成故事背景将消耗500字包，确定继续吗？')
  await tap(page, '确定继续')
  await expect(page.getByText('本次配置费用 500 字包。')).toBeVisible()
  await tap(page, '确认生成')
  await generate(page, '角色')
  await expect(button(page, '白芷')).toBeVisible()
  await generate(page, '情节')
  await expect(page.getByText('AI已为您生成了故事主要情节')).toBeVisible()
  await generate(page, '亮点')
  // The outline is saved, but the novel cannot be reloaded afterwards. The page shows the new outline all the same.
  await service.setNextReply({ file: 'novel.php', action: 'detail', delay: 1 })
  await service.setNextReply({ file: 'novel.php', action: 'detail', status: 500 })
  await tap(page, '完成')
  await expect(page.getByText('创建成功！')).toBeVisible()
  await tap(page, '去创建章节', '新建章节')
  await expect(page.getByText('第一步：选择线索')).toBeVisible()

  await openOutline(page, 25)
  await expect(page.getByRole('article')).toHaveText([/一封来自明天的信/, /大江在这里/, /第一幕/])
  await page.getByRole('tab', { name: '角色' }).tap()
  await expect(page.getByRole('article')).toHaveText([/归来的旧人/, /守灯人/, /白芷/])
  const [saved] = await service.requests('novel.php', 'save_characters')
  expect(saved!.body.characters[0].relationships).toMatchObject([
    { character_name: '你', relationship: '旧友' },
  ])
})

test('when AI has finished a text, the field for editing it is as high as the text was before', async ({
  page,
  service,
}) => {
  await start(page, service, 25)
  await tap(page, '生成大纲')
  const content = '凡是被河水带走的东西，总有一天会被送回来。'.repeat(40)
  const goOn = await holdStream(service, 'generate_background', [content])
  await generate(page, '故事背景')
  const heightOf = (text: Locator) => text.evaluate((element) => element.scrollHeight)
  const arriving = await heightOf(page.getByText(content).locator('..'))
  await goOn()
  await expect(field(page, '故事背景设定')).toHaveValue(content)
  expect(await heightOf(field(page, '故事背景设定'))).toBe(arriving)
})

test('users learn that new characters or a new plot replace the old ones, which stay if the user declines the price, and the wizard keeps all its texts after going back', async ({
  page,
  service,
}) => {
  const goBackAndGenerate = async (what: string) => {
    await tap(page, '上一步', `下一步：生成${what}`)
    await expect(notice(page)).toContainText('下一步已有的内容会被新内容替换')
  }
  await planByHand(page, service)
  await goBackAndGenerate('角色')
  await tap(page, '取消', '我已有角色，点击直接填写')
  await generate(page, '情节')
  const plot = await field(page, '故事主要情节').inputValue()
  await goBackAndGenerate('情节')
  await tap(page, '确定继续', '取消')
  await expect(notice(page)).toContainText('已取消生成')
  await tap(page, '确定')
  await page.evaluate(() => history.back())
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await tap(page, '重新生成大纲')
  await expect(field(page, '故事主要情节')).toHaveValue(plot)
})

test('the outline wizard keeps its texts while the user buys credits, and deletes them when it is closed', async ({
  page,
  service,
}) => {
  await planByHand(page, service)
  await service.setNextReply({ file: 'novel.php', action: 'generate_plot', body: [{ error: '余额不足' }] })
  await generate(page, '情节')
  await expect(page.getByRole('dialog', { name: '字包余额不足' })).toBeVisible()
  await expect(page.getByRole('dialog', { name: '生成大纲' })).toBeHidden()
  await tap(page, '去开通')
  await expect(page).toHaveURL(/pages\/vip/)

  await openOutline(page)
  await tap(page, '重新生成大纲', '上一步')
  await expect(button(page, '林远')).toBeVisible()
  await tap(page, '上一步')
  await expect(field(page, '故事背景设定')).toHaveValue('江边小镇')
  await tap(page, '关闭')
  await expect(notice(page)).toContainText('已填写的内容不会保留')
  await tap(page, '关闭', '重新生成大纲', '我已有故事背景，点击直接填写')
  await expect(field(page, '故事背景设定')).toHaveValue('')
})

test('a half-written character is kept after a reload, until it is saved', async ({ page, service }) => {
  await planByHand(page, service)
  const name = page.getByPlaceholder('请输入姓名')
  await button(page, '+ 新增').last().tap()
  await name.fill('顾临舟')
  await page.reload()
  await tap(page, '重新生成大纲')
  await button(page, '+ 新增').last().tap()
  await expect(name).toHaveValue('顾临舟')
  await tap(page, '保存')
  await expect(button(page, '顾临舟')).toBeVisible()
  await button(page, '+ 新增').last().tap()
  await expect(name).toHaveValue('')
})

test('a half-written character is kept after a reload, even if the user has deleted the rest of the plan', async ({
  page,
  service,
}) => {
  await start(page, service)
  await tap(page, '重新生成大纲', '我已有故事背景，点击直接填写')
  const addCharacter = async () => {
    await field(page, '故事背景设定').fill('江边小镇')
    await tap(page, '我已有角色，点击直接填写')
    await button(page, '+ 新增').first().tap()
  }
  await addCharacter()
  const name = page.getByPlaceholder('请输入姓名')
  await name.fill('顾临舟')
  await page.goBack()
  await tap(page, '上一步')
  await field(page, '故事背景设定').fill('')
  await page.reload()
  await tap(page, '重新生成大纲')
  await addCharacter()
  await expect(name).toHaveValue('顾临舟')
})

test('a text that AI finishes while the user is on another page is in the outline wizard when the user returns', async ({
  page,
  service,
}) => {
  await start(page, service)
  const goOn = await holdStream(service, 'generate_background', ['大江', '东去'])
  await tap(page, '重新生成大纲')
  await generate(page, '故事背景')
  await expect(page.getByText('大江', { exact: true })).toBeVisible()
  await page.evaluate(() => (location.hash = '#/pages/profile/profile'))
  await expect(page.getByText('大江', { exact: true })).toBeHidden()
  await goOn()
  await page.evaluate(() => (location.hash = '#/pages/novel-detail/novel-detail?id=1&tab=outline'))
  await tap(page, '重新生成大纲')
  await expect(field(page, '故事背景设定')).toHaveValue('大江东去')
})

test('closing the wizard needs a confirmation even if no word of the paid text has arrived yet', async ({
  page,
  service,
}) => {
  await start(page, service)
  await service.setNextReply({ file: 'novel.php', action: 'generate_background', held: true })
  await tap(page, '重新生成大纲')
  await generate(page, '故事背景')
  await tap(page, '关闭', '继续创作')
  await service.release()
  await expect(field(page, '故事背景设定')).toHaveValue(/大江在这里/)
})

test('if the AI stops in the middle of the plot, the user can edit it and continue', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await planByHand(page, service)
  await service.setNextReply({
    file: 'novel.php',
    action: 'generate_plot',
    body: [{ content: '第一幕' }, 60_000, { done: true }],
  })
  await generate(page, '情节')
  await expect(page.getByText('第一幕', { exact: true })).toBeVisible()
  await page.clock.fastForward(60_000)
  await expect(page.getByText('生成超时，请重试或手动填写情节')).toBeVisible()
  await expect(field(page, '故事主要情节')).toHaveValue('第一幕')
  await expect(page.getByText('AI已为您生成了')).toBeHidden()
  await generate(page, '亮点')
  await expect(field(page, '亮点&简介')).toHaveValue(/一封来自明天的信/)
})

async function fillPlotAndHighlights(page: Page) {
  await tap(page, '我已有故事情节，点击直接填写')
  await field(page, '故事主要情节').fill('渡江')
  await tap(page, '我已有亮点&简介，点击直接填写')
  await field(page, '亮点&简介').fill('一条船')
}

test('if a new outline was saved but the reply was lost, the outline is shown, and editing one part of it leaves the other parts unchanged', async ({
  page,
  service,
}) => {
  const file = 'novel.php'
  const saveWith = async (answer: typeof timeoutAfterSuccess | typeof errorAfterSuccess) => {
    await tap(page, '完成')
    await expect(button(page, '确定替换')).toBeVisible()
    await service.setNextReply({ file, action: 'save_new_outline', ...answer })
  }
  await planByHand(page, service)
  await fillPlotAndHighlights(page)
  await saveWith(timeoutAfterSuccess)
  await service.setNextReply({ file, action: 'detail', status: 502, times: 2 })
  await tap(page, '确定替换')
  await expect(notice(page)).toContainText('保存失败')
  await tap(page, '确定')
  await page.goBack()
  await tap(page, '修改故事背景设定')
  await page.getByPlaceholder('请输入故事背景设定').fill('江心的岛')
  await tap(page, '保存')
  await expect(notice(page)).toContainText('保存成功')
  await tap(page, '确定')
  await expect(page.getByRole('article')).toHaveText([/一条船/, /江心的岛/, /渡江/])

  await tap(page, '重新生成大纲')
  await saveWith(errorAfterSuccess)
  await tap(page, '确定替换')
  await expect(page.getByText('创建成功！')).toBeVisible()
  await tap(page, '关闭')
  await expect(page.getByRole('article')).toHaveText([/一条船/, /江边小镇/, /渡江/])
})

test('if the service saves the characters of a novel but refuses its outline, a retry does not save the characters again', async ({
  page,
  service,
}) => {
  await planByHand(page, service)
  await fillPlotAndHighlights(page)
  await service.setNextReply({
    file: 'novel.php',
    action: 'save_new_outline',
    body: { code: 400, msg: '大纲已锁定' },
  })
  await tap(page, '完成', '确定替换')
  await expect(notice(page)).toContainText('大纲已锁定')
  await tap(page, '确定', '完成', '确定替换')
  await expect(page.getByText('创建成功！')).toBeVisible()
  expect(await service.requests('novel.php', 'save_characters')).toHaveLength(1)
})

test('if the login expires while an outline is saved, the login page opens without another error dialog', async ({
  page,
  service,
}) => {
  await planByHand(page, service)
  await fillPlotAndHighlights(page)
  await expireLogin(page, service)
  await tap(page, '完成')
  await expect(page.getByText('登录已过期')).toBeVisible()
  await expect(notice(page)).toBeHidden()
})

test('a half-typed section of the outline is shown again without a question, although the user has created a new outline since', async ({
  page,
  service,
}) => {
  await start(page, service)
  await tap(page, '修改故事主要情节')
  await field(page, '故事主要情节').fill('两个人')
  await page.goBack()
  await planByHand(page, service)
  await fillPlotAndHighlights(page)
  await tap(page, '完成', '确定替换', '关闭', '修改故事主要情节')
  await expect(field(page, '故事主要情节')).toHaveValue('两个人')
  // If a question had appeared, Back would only close that.
  await page.goBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a new outline replaces the old one only after a confirmation, and a character that is in both keeps the old details where the new ones are empty', async ({
  page,
  service,
}) => {
  const stored = async () =>
    Object.values<any>(await service.get('characters')).find(
      ({ novel_id, name }) => novel_id === 1 && name === '沈渡',
    )
  const { biography, personality, identity } = await stored()
  await planByHand(page, service)
  await tap(page, '上一步', '我已有角色，点击直接填写')
  await button(page, '+ 新增').first().tap()
  await page.getByPlaceholder('请输入姓名').fill('沈渡')
  await page.getByPlaceholder('请输入身份').fill('船主')
  await page.getByPlaceholder('请输入性格特征').fill(' ')
  await tap(page, '保存')
  await fillPlotAndHighlights(page)

  await tap(page, '完成')
  await expect(notice(page)).toContainText('现有大纲将被新大纲替换；同名角色“沈渡”')
  await tap(page, '取消')
  expect(await service.requests('novel.php', 'save_characters')).toEqual([])
  // The user leaves the novel page before the app can ask whether to replace the outline. On another page this
  // question would make no sense, so nothing is saved.
  await service.setNextReply({ file: 'novel.php', action: 'detail', held: true })
  await tap(page, '完成')
  await page.goBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.goBack()
  await service.release()
  await expect(page.getByText('新大纲还没有保存')).toBeVisible()
  await openOutline(page)
  await tap(page, '重新生成大纲')
  // This time the user closes only the wizard and stays on the novel page. So the app can still ask whether to
  // replace the outline, and report the result.
  await service.setNextReply({ file: 'novel.php', action: 'detail', held: true })
  await tap(page, '完成')
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '生成大纲' })).toBeHidden()
  await service.release()
  await tap(page, '确定替换')
  await expect(page.getByText('大纲已创建完成', { exact: true })).toBeVisible()
  expect(identity).not.toBe('船主')
  expect(await stored()).toMatchObject({ biography, personality, identity: '船主' })
})
