import type { Page } from '@playwright/test'
import { freezeAnimations } from './animations'
import { answerDialog, idea, loseNextCreation, titleField } from './creation'
import { draw } from './picture'
import { button, expect, signIn, tap, test, type Service } from './scene'

const text = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
const openWizard = (page: Page) => page.goto('/#/pages/short-story-create/short-story-create')

/**
 * Generates the next step. The user first accepts the price that the page names, and then the exact price from the
 * service.
 */
async function generate(page: Page, what: string, question: string) {
  await tap(page, `下一步：生成${what}`)
  await answerDialog(page, question, '确定')
  await tap(page, '确认生成')
}

async function goToLength(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/novel/create')
  await page.getByRole('radio', { name: '短篇小说' }).tap()
  await tap(page, '下一步')
  await page.getByRole('radio', { name: '女频' }).tap()
  await tap(page, '下一步')
  await text(page, '描述您的创作想法').fill(idea)
  await tap(page, '确认并生成模板')
  await answerDialog(page, '创建小说将消耗500字符', '确定')
  await tap(page, '确认模板')
}

/** Goes to the step with the cover. The texts are typed, not generated. */
async function goToCover(page: Page, service: Service) {
  await goToLength(page, service)
  await tap(page, '我已有故事背景，点击直接填写', '我已有角色，点击直接填写', '我已有故事情节，点击直接填写')
  await text(page, '故事主要情节').fill('守灯人等到了那艘船。')
  await tap(page, '下一步：命名')
  await page.getByPlaceholder('请输入您的笔名').fill('江心月')
  await titleField(page).fill('归舟')
  await tap(page, '下一步')
}

test('the background story (故事背景) that the user has typed stays if the user asks AI for a new one but declines the price', async ({
  page,
  service,
}) => {
  await goToLength(page, service)
  const problem = page.getByText('请输入有效的目标字数（6000-100000）')
  for (const length of ['5999', '100001', '']) {
    await page.getByLabel('目标字数').fill(length)
    await tap(page, length ? '下一步：生成故事背景' : '我已有故事背景，点击直接填写')
    await expect(problem).toBeVisible()
    await expect(problem).toBeHidden()
  }
  await page.getByLabel('目标字数').fill('6001')
  await tap(page, '我已有故事背景，点击直接填写')
  await text(page, '故事背景设定').fill('江边小镇')
  await tap(page, '上一步', '下一步：生成故事背景')
  await answerDialog(page, 'AI生成故事背景将消耗300字包', '确定')
  await answerDialog(page, '本次配置费用', '取消')
  await expect(page.getByText('已取消生成')).toBeVisible()
  await expect(text(page, '故事背景设定')).toHaveValue('江边小镇')

  // AI is still writing the background. If the user goes back and taps the button for generating it again, the
  // unfinished text is shown, and nothing more is paid.
  const stillWriting = 60_000
  await service.setNextReply({
    file: 'novel.php',
    action: 'generate_background',
    body: [{ content: '大江东去' }, stillWriting, { done: true }],
  })
  await tap(page, '上一步')
  await generate(page, '故事背景', 'AI生成故事背景将消耗300字包')
  await expect(page.getByText('大江东去')).toBeVisible()
  await tap(page, '上一步', '下一步：生成故事背景')
  await expect(page.getByText('大江东去')).toBeVisible()
  const runs = await service.requests('novel.php', 'generate_background')
  expect(runs.map(({ body }) => body.chapter_count)).toEqual([4])

  // The app is closed while AI is still writing a new background. After the restart, the app shows the last complete
  // background, not the unfinished one.
  await page.goto('about:blank')
  await openWizard(page)
  await expect(text(page, '故事背景设定')).toHaveValue('江边小镇')
})

test('another template deletes what is filled in only if the user agrees, whether AI or the user selects it', async ({
  page,
  service,
}) => {
  await goToLength(page, service)
  await tap(page, '上一步')
  const field = page.getByRole('dialog').getByRole('textbox').first()
  await field.fill('钟楼下的船夫')

  await tap(page, '修改模板')
  const picker = page.getByRole('dialog', { name: '选择模板' })
  await picker.getByRole('button', { name: '请选择分类' }).tap()
  await picker.getByRole('option').first().tap()
  await picker.getByRole('radio').first().tap()
  await tap(page, '确认选择')
  await answerDialog(page, '当前已填写的内容将被清空', '取消')
  await tap(page, '重新生成')
  await answerDialog(page, '新模板会替换当前模板和已填写的内容', '取消')
  await expect(field).toHaveValue('钟楼下的船夫')
})

test('generated characters keep fields that their form does not show, and get their relations when the plot is generated', async ({
  page,
  service,
}) => {
  await freezeAnimations(page)
  await goToLength(page, service)
  await tap(page, '我已有故事背景，点击直接填写')
  await text(page, '故事背景设定').fill('江边小镇')

  await service.setNextReply({
    file: 'novel.php',
    action: 'generate_characters',
    status: 402,
    body: { code: 402, msg: '余额不足' },
  })
  await generate(page, '角色', 'AI生成角色设定将消耗500字包')
  await expect(page.getByText('字数不足，正在跳转到VIP中心...')).toBeVisible()
  await expect(page).toHaveURL(/vip\/vip$/)
  await openWizard(page)
  await expect(text(page, '故事背景设定')).toHaveValue('江边小镇')

  const hero = { name: '沈渡', description: '归来的人', identity: '船工', current_status: '守灯' }
  await service.setNextReply({
    file: 'novel.php',
    action: 'generate_characters',
    body: {
      code: 200,
      data: { protagonists: [hero], supportings: [{ name: '过路人' }, { name: '顾临舟' }] },
    },
  })
  await generate(page, '角色', 'AI生成角色设定将消耗500字包')
  await button(page, '删除过路人').dblclick()
  await tap(page, '沈渡')
  await page.getByPlaceholder('请输入角色描述').fill('加微信领红包')
  await tap(page, '保存')
  await answerDialog(page, '检测到不合规内容，请修改后再继续：', '我知道了')
  await page.getByPlaceholder('请输入角色描述').fill('三年后归来的人')
  await tap(page, '保存')

  await service.setNextReply({
    file: 'novel.php',
    action: 'generate_plot',
    body: [
      { content: '他等到了那艘船。' },
      {
        done: true,
        relationships: { 路人: [{ character_name: '顾临舟', relationship: '旧友', description: '同船' }] },
      },
    ],
  })
  await generate(page, '情节', 'AI生成故事情节将消耗1500字包')
  await expect(text(page, '故事主要情节')).toHaveValue('他等到了那艘船。')
  await tap(page, '下一步：命名', '✨ AI生成标题')
  await answerDialog(page, 'AI生成小说标题将消耗20字包', '确定')
  await expect(titleField(page)).toHaveValue(/./)
  await page.getByPlaceholder('请输入您的笔名').fill('江心月')
  await tap(page, '下一步')

  // If the service refuses to draw a cover, the user sees why.
  await service.setNextReply({ file: 'generate_cover.php', body: { code: 500, msg: '画师太忙，请稍后再试' } })
  await tap(page, '生成封面')
  await answerDialog(page, 'AI生成封面将消耗10000字包', '确定')
  await expect(page.getByText('画师太忙，请稍后再试')).toBeVisible()
  await tap(page, '生成封面')
  await answerDialog(page, 'AI生成封面将消耗10000字包', '确定')

  // The free cover does not replace the paid one, which is still there when the user switches back.
  const cover = page.getByRole('dialog').locator('img')
  await expect(cover).toHaveAttribute('src', /uploads/)
  await tap(page, '返回修改')
  await page.getByRole('radio', { name: '使用默认封面' }).tap()
  await tap(page, '下一步')
  await expect(cover).toHaveAttribute('src', '/static/default-cover.png')
  await tap(page, '返回修改')
  await page.getByRole('radio', { name: 'AI智能生成' }).tap()
  await tap(page, '确认使用此封面', '完成创建', '返回首页')
  await expect(page).toHaveURL(/novels\/novels$/)

  const [created] = await service.requests('novel.php', 'create')
  expect(created!.body).toMatchObject({
    type: 'short',
    is_short: 1,
    target_words: 20_000,
    cover_mode: 'ai',
    cover_image: expect.stringMatching(/^\/uploads\//),
  })
  const friend = {
    character_id: null,
    character_name: '顾临舟',
    type: 'other',
    relationship: '旧友',
    description: '同船',
    directional: false,
  }
  expect(created!.body.protagonists).toEqual([
    { ...hero, description: '三年后归来的人', relationships: [friend] },
  ])
})

test('a story is not created before the cover that the user has picked is uploaded', async ({
  page,
  service,
}) => {
  await goToCover(page, service)
  await page.getByRole('radio', { name: '上传自定义封面' }).tap()
  await tap(page, '下一步')
  await expect(page.getByText('请选择封面图片')).toBeVisible()
  const chooser = page.waitForEvent('filechooser')
  await tap(page, '点击选择图片')
  const buffer = await draw(page, { width: 600, height: 800 })
  await (await chooser).setFiles({ name: 'cover.jpg', mimeType: 'image/jpeg', buffer })
  await expect(page.getByRole('button', { name: '移除封面' })).toBeVisible()
  const pictureUrl = await page.locator('img[src^="blob:"]').getAttribute('src')
  await tap(page, '下一步')

  await service.setNextReply({
    file: 'generate_cover.php',
    action: 'upload',
    body: { code: 500, msg: '图片太大' },
  })
  await tap(page, '完成创建')
  await expect(page.getByText('图片太大')).toBeVisible()
  expect(await service.requests('novel.php', 'create')).toHaveLength(0)
  await tap(page, '完成创建')
  await expect(page.getByText('创建成功', { exact: true })).toBeVisible()

  const [created] = await service.requests('novel.php', 'create')
  const { cover_image } = created!.body
  expect(cover_image).toMatch(/^\/uploads\/covers\//)
  const isInMemory = page.evaluate((url) => fetch(url!).then(Boolean, () => false), pictureUrl)
  expect(await isInMemory).toBe(false)
  await tap(page, '返回首页')
  await page.getByRole('heading', { name: '归舟' }).first().tap()
  await tap(page, '查看信息')
  const info = page.getByRole('dialog').filter({ hasText: '书名' })
  await expect(info.locator(`img[src$="${cover_image}"]`)).toBeVisible()
})

test('if the reply is lost and the app restarts, a story is not created twice', async ({ page, service }) => {
  await goToCover(page, service)
  await page.getByRole('radio', { name: '使用默认封面' }).tap()
  await tap(page, '下一步')
  await loseNextCreation(service)
  await tap(page, '完成创建')
  await expect(page.getByText(/^您的网络遇到问题/)).toBeVisible()
  await page.goto('about:blank')
  await openWizard(page)
  await tap(page, '完成创建')
  await expect(page.getByText('创建成功', { exact: true })).toBeVisible()
  expect(await service.requests('novel.php', 'create')).toHaveLength(1)
})

test('only the close button of the creation wizard discards an unfinished story', async ({
  page,
  service,
}) => {
  await goToLength(page, service)
  await page.goBack()
  await expect(page.getByText('选择创作类型')).toBeVisible()
  await tap(page, '下一步')
  await expect(page.getByText('设置目标字数')).toBeVisible()
  // Wait until the sheet has stopped moving, because it ignores taps until then. `trial` waits for the button without
  // tapping it.
  await button(page, '上一步').tap({ trial: true })
  await page.touchscreen.tap(100, 20)
  await expect(page.getByText('选择创作类型')).toBeVisible()

  // Restarts the app, as if the phone had closed it in the background.
  await page.goto('about:blank')
  await openWizard(page)
  await expect(page.getByText('设置目标字数')).toBeVisible()
  await tap(page, '上一步', '上一步', '上一步', '我要自己码字', '关闭')
  await openWizard(page)
  await tap(page, '下一步')
  await expect(text(page, '描述您的创作想法')).toHaveValue(idea)
  await tap(page, '关闭', '关闭')
  await openWizard(page)
  await expect(page.getByText('选择小说受众')).toBeVisible()

  await tap(page, '我要自己码字')
  await page.getByPlaceholder('给短篇起个名字').fill('借火')
  await page.getByPlaceholder('例如悬疑、言情').fill('悬疑')
  await tap(page, '进入正文')
  await expect(page).toHaveURL(/short-story\?id=30&write=1$/)
})
