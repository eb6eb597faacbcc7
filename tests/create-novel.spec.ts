import type { Page } from '@playwright/test'
import { freezeAnimations } from './animations'
import { answerDialog, goToIdea, goToInfo, idea, openDrawer, titleField, loseNextCreation } from './creation'
import { button, expect, signIn, test } from './scene'

const ideaField = (page: Page) => page.getByRole('textbox', { name: '创作思路' })
const drawer = (page: Page) => page.getByRole('dialog', { name: /创[建作]新小说/ })

test('the user creates a novel, from the first idea to its outline', async ({ page, service }) => {
  await signIn(page, service)
  await openDrawer(page)
  await goToInfo(page)
  await button(page, '上一步').tap()
  await page.getByRole('textbox', { name: '主角姓名' }).fill('林晚舟')
  await button(page, '确认模板').tap()
  await page.getByPlaceholder('请输入您的笔名').fill('江心月')
  await titleField(page).fill('   ')
  await button(page, '下一步').tap()
  await expect(page.getByText('请输入小说名称')).toBeVisible()

  const titles = page.evaluate(async () => {
    const field = document.querySelector<HTMLInputElement>('[placeholder="请输入小说名称"]')!
    const seen = new Set<string>()
    while (seen.size < 4) {
      seen.add(field.value)
      await new Promise((later) => setTimeout(later))
    }
    return [...seen]
  })
  await service.setNextReply({
    file: 'novel.php',
    action: 'generate_title_stream',
    body: [{ content: '渡口' }, { content: '的' }, { content: '灯' }, { done: true }],
  })
  await button(page, '✨ AI帮我取名').tap()
  await answerDialog(page, '确认生成')
  expect(await titles).toEqual(['   ', '渡口', '渡口的', '渡口的灯'])
  await button(page, '下一步').tap()

  await page.getByText('系统封面').tap()
  await button(page, '生成系统封面').tap()
  await service.setNextReply({ file: 'novel.php', action: 'create', drop: true })
  await button(page, '完成创建').tap()
  await expect(page.getByText('创建失败，请重试')).toBeVisible()
  await service.setNextReply({ file: 'novel.php', action: 'create', held: true })
  const place = await button(page, '完成创建').boundingBox()
  for (let taps = 2; taps; taps--) await page.touchscreen.tap(place!.x + 40, place!.y + 20)
  await service.release()
  await expect(page.getByText('您的作品《渡口的灯》已创建完成')).toBeVisible()

  const [, created, ...others] = await service.requests('novel.php', 'create')
  expect(others).toEqual([])
  expect(created.body).toMatchObject({
    title: '渡口的灯',
    author_name: '江心月',
    idea,
    gender: 'female',
    template_data: { 主角姓名: '林晚舟' },
    is_short: 0,
    target_words: 20_000,
    protagonists: [],
  })
  await button(page, '立即创建大纲').tap()
  await expect(page).toHaveURL(/novel-detail\?id=\d+&tab=outline$/)
  await page.goBack()
  await expect(page.getByRole('heading', { name: '渡口的灯' })).toBeVisible()
})

test('a novel is not created twice if the reply to its creation is lost', async ({ page, service }) => {
  await signIn(page, service)
  await openDrawer(page)
  await goToInfo(page)
  // Another novel already has this title. The app must not mistake it for the new one.
  await titleField(page).fill('长夜渡')
  await page.getByPlaceholder('请输入您的笔名').fill('江心月')
  await button(page, '下一步').tap()
  await page.getByText('系统封面').tap()
  await button(page, '生成系统封面').tap()
  await loseNextCreation(service)
  await button(page, '完成创建').tap()
  await expect(page.getByText('创建失败，请重试')).toBeVisible()
  await page.setViewportSize({ width: 320, height: 568 })
  await button(page, '完成创建').tap()
  const cover = page.getByRole('dialog').locator(':has(> img[alt=封面])')
  await expect(async () => {
    const { width, height } = (await cover.boundingBox())!
    expect(height / width).toBeCloseTo(4 / 3)
  }).toPass()
  await button(page, '返回列表').tap()
  await expect(page.getByRole('button', { name: '长夜渡' })).toHaveCount(2)
  expect(await service.requests('novel.php', 'create')).toHaveLength(1)
})

test('a user without credits for an AI title is sent to the shop, and finds the draft of the novel again afterwards', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openDrawer(page)
  await goToInfo(page)
  await titleField(page).fill('归舟')
  await page.getByPlaceholder('请输入您的笔名').fill('江心月')
  await service.setNextReply({
    file: 'novel.php',
    action: 'generate_title_stream',
    body: [{ error: '字数不足，请购买字包' }],
  })
  await button(page, '✨ AI帮我取名').tap()
  await answerDialog(page, '确认生成')
  await expect(page.getByRole('dialog', { name: '字包余额不足' })).toHaveCount(1)
  await expect(drawer(page)).toBeHidden()
  await answerDialog(page, '字包余额不足', '去开通')
  await expect(page).toHaveURL(/#\/pages\/vip\/vip$/)

  await page.getByRole('button', { name: '创作中心' }).tap()
  await page.getByRole('button', { name: '新建' }).first().tap()
  await expect(titleField(page)).toHaveValue('归舟')
  await button(page, '上一步').tap()
  await expect(page.getByText('模板设定')).toBeVisible()
})

test('a user who interrupts the creation of a novel to buy credits finds the typed idea again, and can generate the template from it', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openDrawer(page)
  await goToIdea(page)
  await ideaField(page).fill(idea)
  await service.setNextReply({
    file: 'novel.php',
    action: 'auto_select_template_stream',
    body: [{ error: '字数不足，请购买字包' }],
  })
  await button(page, '确认并生成模板').tap()
  await answerDialog(page, '确认创建')
  await answerDialog(page, '字包余额不足', '去开通')
  await page.getByRole('button', { name: '创作中心' }).tap()
  await page.getByRole('button', { name: '新建' }).first().tap()
  await expect(ideaField(page)).toHaveValue(idea)
  await button(page, '确认并生成模板').tap()
  await answerDialog(page, '确认创建')
  await expect(page.getByText('模板设定')).toBeVisible()
})

test('if the connection breaks while AI generates a template, the user is asked before paying again, and the idea stays', async ({
  page,
  service,
}) => {
  const runs = () => service.requests('novel.php', 'auto_select_template_stream')
  await signIn(page, service)
  await openDrawer(page)
  await goToIdea(page)
  await ideaField(page).fill(idea)
  await service.setNextReply({ file: 'novel.php', action: 'auto_select_template_stream', cut: 2 })
  await button(page, '确认并生成模板').tap()
  await answerDialog(page, '确认创建')
  await answerDialog(page, '没有收到答复，内容可能仍在生成', '我知道了')
  await expect(page.getByText('请先生成或选择模板')).toBeVisible()

  await button(page, '上一步').tap()
  await expect(ideaField(page)).toHaveValue(idea)
  await button(page, '确认并生成模板').tap()
  await answerDialog(page, '上次没有收到结果', '再等等')
  expect(await runs()).toHaveLength(1)
  await button(page, '确认并生成模板').tap()
  await answerDialog(page, '上次没有收到结果', '仍要生成')
  await answerDialog(page, '确认创建')
  await button(page, '上一步').tap()
  await button(page, '继续使用当前模板').tap()
  await expect(page.getByText('模板设定')).toBeVisible()
  expect(await runs()).toHaveLength(2)
})

test('a template that AI finishes after the user has given up a novel does not appear in the next one', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openDrawer(page)
  await goToIdea(page)
  await ideaField(page).fill(idea)
  await service.setNextReply({ file: 'novel.php', action: 'auto_select_template_stream', held: true })
  await button(page, '确认并生成模板').tap()
  const run = page.waitForRequest(/auto_select_template_stream/)
  await answerDialog(page, '确认创建')
  const template = (await run).response()
  await expect(page.getByText('AI正在分析您的创作思路')).toBeVisible()
  await button(page, '关闭').tap()
  await answerDialog(page, '已填写的内容不会保留', '关闭')
  await expect(drawer(page)).toBeHidden()

  await page.getByRole('button', { name: '新建' }).first().tap()
  await goToIdea(page)
  await expect(ideaField(page)).toHaveValue('')
  await ideaField(page).fill('另一个故事')
  await service.release()
  await (await template)!.finished()
  await button(page, '已有作品点击直接填写模板').tap()
  await page.goBack()
  await service.setNextReply({
    file: 'novel.php',
    action: 'auto_select_template_stream',
    body: [{ error: '内容违规' }],
  })
  await button(page, '确认并生成模板').tap()
  await answerDialog(page, '确认创建')
  await expect(page.getByText('内容违规')).toBeVisible()
  await expect(page.getByText('当前选择')).toBeHidden()
})

test('Back closes the topmost sheet, and asks before a typed idea for a novel is discarded', async ({
  page,
  service,
}) => {
  await freezeAnimations(page)
  await signIn(page, service)
  await openDrawer(page)
  await goToIdea(page)
  await ideaField(page).fill('ab')
  await button(page, '确认并生成模板').tap()
  await expect(page.getByText('请填写创作思路')).toBeVisible()
  await ideaField(page).fill(idea)

  await service.setNextReply({ file: 'template.php', action: 'list', status: 401, body: { code: 401 } })
  await button(page, '已有作品点击直接填写模板').tap()
  await expect(page.getByText('欢迎回来')).toBeVisible()
  await page.goBack()
  const picker = page.getByRole('dialog', { name: '选择模板' })
  await expect(picker).toBeVisible()
  await page.goBack()
  await expect(picker).toBeHidden()

  await page.goBack()
  const question = page.getByRole('dialog').filter({ hasText: '已填写的内容不会保留' })
  await question.getByRole('button', { name: '继续创作' }).tap({ trial: true })
  await page.touchscreen.tap(200, 20)
  await expect(question).toBeHidden()
  await expect(ideaField(page)).toHaveValue(idea)
  // The first tap of a double tap opens a dialog. The second one lands outside of that dialog, but does not close it.
  await page.mouse.dblclick(200, 20)
  await answerDialog(page, '已填写的内容不会保留', '关闭')
  await expect(drawer(page)).toBeHidden()
  await expect(page).toHaveURL(/#\/pages\/novels\/novels$/)
})

test('a template that the user chooses for a new novel begins with empty fields, and what the user types there is only deleted after a confirmation', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openDrawer(page)
  await goToIdea(page)
  await ideaField(page).fill(idea)
  await service.setNextReply({ file: 'template.php', action: 'list', drop: true })
  await button(page, '已有作品点击直接填写模板').tap()
  const picker = page.getByRole('dialog', { name: '选择模板' })
  await expect(picker.getByText('加载模板失败')).toBeVisible()
  await expect(picker.getByText(/暂无模板|请先选择/)).toBeHidden()
  await picker.getByRole('button', { name: '重新加载' }).tap()
  await picker.getByRole('tab', { name: '自定义模板' }).tap()
  await picker.getByText('请选择自定义模板分类').tap()
  await picker.getByRole('option', { name: '悬疑' }).tap()
  const choose = async () => {
    await picker.getByRole('radio', { name: '我的悬疑骨架' }).tap()
    await picker.getByRole('button', { name: '确认' }).tap()
    await expect(picker).toBeHidden()
  }
  await choose()
  const templateField = page.getByPlaceholder('请输入第一具尸体')
  await expect(templateField).toHaveValue('')
  await expect(drawer(page).getByText('悬疑·自用')).toBeVisible()

  await templateField.fill('钟楼下的船夫')
  await button(page, '修改模板').tap()
  await choose()
  await answerDialog(page, '当前已填写的内容将被清空', '取消')
  await button(page, '上一步').tap()
  await button(page, '确认并生成模板').tap()
  await answerDialog(page, '新模板会替换当前模板和已填写的内容', '取消')
  await button(page, '继续使用当前模板').tap()
  await expect(templateField).toHaveValue('钟楼下的船夫')
})
