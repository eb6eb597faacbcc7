import type { Page } from '@playwright/test'
import { answerDialog, goPastTemplate, goToIdea, openDrawer, titleField } from './creation'
import { button, expect, signIn, tap, test, type Service } from './scene'

const text = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
/**
 * Lets AI write the next step of the wizard. The user confirms the price twice: on the page, and in the quote of the
 * service.
 */
const generate = (page: Page, what: string) => tap(page, `下一步：生成${what}`, '确定继续', '确认生成')

async function goToLength(page: Page, service: Service) {
  await signIn(page, service)
  await openDrawer(page)
  await goPastTemplate(page, '短篇小说')
}

async function nameAndCreate(page: Page, title: string) {
  await titleField(page).fill(title)
  await page.getByPlaceholder('请输入您的笔名').fill('江心月')
  await tap(page, '下一步')
  await page.getByText('系统封面').tap()
  await tap(page, '生成系统封面', '完成创建')
}

test('the background story (故事背景) that the user has typed stays if the user asks AI for a new one but declines the price', async ({
  page,
  service,
}) => {
  await goToLength(page, service)
  await page.getByLabel('目标字数').fill('5999')
  await tap(page, '下一步：生成故事背景')
  await expect(page.getByText('请输入6000-100000之间的字数')).toBeVisible()
  await page.getByLabel('目标字数').fill('6001')

  await tap(page, '我已有故事背景，点击直接填写', '我已有角色，点击直接填写')
  await answerDialog(page, '故事背景不可为空，请填写故事背景后再跳过', '我知道了')
  await text(page, '故事背景设定').fill('江边小镇')
  await tap(page, '上一步', '下一步：生成故事背景')
  await expect(page.getByText('下一步已有的内容会被新内容替换')).toBeVisible()
  await tap(page, '确定继续', '取消')
  await expect(page.getByText('已取消生成')).toBeVisible()
  await expect(text(page, '故事背景设定')).toHaveValue('江边小镇')

  await service.setNextReply({
    file: 'novel.php',
    action: 'generate_background',
    body: [{ content: '大江' }, { content: '东去' }, { done: true, content: '。' }],
  })
  await tap(page, '上一步')
  await generate(page, '故事背景')
  await expect(text(page, '故事背景设定')).toHaveValue('大江东去。')
  const [run] = await service.requests('novel.php', 'generate_background')
  expect(run!.body).toMatchObject({ title: '短篇小说', chapter_count: 4 })

  // The phone closes the app, and the user starts it again.
  await page.goto('about:blank')
  await openDrawer(page)
  await expect(text(page, '故事背景设定')).toHaveValue('大江东去。')
})

test('if the connection breaks while a new plot is generated, the characters and the old plot stay', async ({
  page,
  service,
}) => {
  await goToLength(page, service)
  await tap(page, '我已有故事背景，点击直接填写')
  await text(page, '故事背景设定').fill('江边小镇')
  await service.setNextReply({
    file: 'novel.php',
    action: 'generate_characters',
    body: { code: 500, msg: '太忙' },
  })
  await generate(page, '角色')
  await expect(page.getByText('还没有角色')).toBeVisible()
  await tap(page, '上一步')
  const others = [...'甲乙丙丁戊己庚辛'].map((name) => ({ name, description: '少年时目睹过一场绑架' }))
  await service.setNextReply({
    file: 'novel.php',
    action: 'generate_characters',
    body: {
      code: 200,
      data: { protagonists: [{ name: '沈渡' }, ...others], supportings: [{ name: '顾临舟' }] },
    },
  })
  await generate(page, '角色')
  await button(page, '+ 新增').first().tap()
  const name = page.getByPlaceholder('请输入角色名称')
  await name.fill('一个有十一个字的长名字')
  await tap(page, '保存')
  await expect(page.getByText('姓名不能超过10个字')).toBeVisible()
  await name.fill('白芷')
  await tap(page, '保存')
  await expect(page.getByText('主角已达到上限（10个），如需更多角色请到角色管理页面添加')).toBeVisible()

  await generate(page, '情节')
  const plot = await text(page, '故事主要情节').inputValue()
  await tap(page, '上一步')
  await service.setNextReply({ file: 'novel.php', action: 'generate_plot', cut: 3 })
  await generate(page, '情节')
  await expect(page.getByText('没有收到答复，内容可能仍在生成')).toHaveCount(1)
  await tap(page, '我知道了')
  await expect(button(page, '白芷')).toBeVisible()
  await expect(page.getByRole('button', { name: /^删除./ })).toHaveCount(11)
  await tap(page, '我已有故事情节，点击直接填写')
  await expect(text(page, '故事主要情节')).toHaveValue(plot)

  await tap(page, '下一步：命名')
  const refusal = { status: 400, body: { code: 400, msg: '书名已被占用' } }
  await service.setNextReply({ file: 'novel.php', action: 'create', ...refusal })
  await nameAndCreate(page, '归舟')
  await expect(page.getByText('书名已被占用')).toBeVisible()
  await tap(page, '完成创建')
  await expect(page.getByText('您的短篇小说已成功创建！')).toBeVisible()
  await tap(page, '开始创作')
  await expect(page).toHaveURL(/short-story\?id=30$/)
  const [created] = await service.requests('novel.php', 'create')
  expect(created!.body).toMatchObject({
    type: 'short',
    is_short: 1,
    title: '归舟',
    category: '悬疑',
    story_background: '江边小镇',
    main_plot: plot,
    target_words: 20_000,
  })
  expect(created!.body.protagonists).toHaveLength(10)
  expect(created!.body.protagonists[0].relationships).toMatchObject([{ character_name: '顾临舟' }])
})

test('a short story without AI is created only once, despite a double tap or a lost reply', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const begin = async () => {
    await openDrawer(page)
    await page.getByRole('radio', { name: '短篇小说' }).tap()
    await button(page, '我要自己码字').tap()
    await page.getByPlaceholder('给短篇起个名字').fill('   ')
    await page.getByPlaceholder('例如悬疑、言情').fill('悬疑')
    await expect(button(page, '进入正文')).toBeDisabled()
    await page.getByPlaceholder('给短篇起个名字').fill('借火')
  }

  await begin()
  await service.setNextReply({ file: 'novel.php', action: 'create', held: true })
  // Waits until the button has stopped moving, because the taps below need its position.
  await button(page, '进入正文').tap({ trial: true })
  const place = (await button(page, '进入正文').boundingBox())!
  for (let taps = 2; taps; taps--) await page.touchscreen.tap(place.x + 40, place.y + 20)
  await service.release()
  await expect(page).toHaveURL(/short-story\?id=30&write=1$/)
  expect(await service.requests('novel.php', 'create')).toHaveLength(1)

  await page.goBack()
  await begin()
  await service.setNextReply({ file: 'novel.php', action: 'create', lose: true })
  await button(page, '进入正文').tap()
  await expect(page).toHaveURL(/short-story\?id=31&write=1$/)
  expect(await service.requests('novel.php', 'create')).toHaveLength(2)
})

test('creating a story without AI clears its own form, but not the unfinished creation wizard', async ({
  page,
  service,
}) => {
  const idea = text(page, '创作思路')
  const openForm = () => tap(page, '我要自己码字')
  const title = page.getByPlaceholder('给短篇起个名字')
  await signIn(page, service)
  await openDrawer(page)
  await goToIdea(page, '短篇小说')
  await idea.fill('渡口的灯')
  await tap(page, '上一步')
  await openForm()
  await title.fill('借火')
  await tap(page, '返回')
  await openForm()
  await expect(title).toHaveValue('借火')
  await page.getByPlaceholder('例如悬疑、言情').fill('悬疑')
  await tap(page, '进入正文')
  await expect(page).toHaveURL(/short-story\?id=30&write=1$/)

  await page.goBack()
  await page.getByRole('button', { name: '新建' }).first().tap()
  await openForm()
  await expect(title).toHaveValue('')
  await tap(page, '返回', '下一步')
  await expect(idea).toHaveValue('渡口的灯')

  // Deleting the idea does not delete the template made from it.
  await tap(page, '确认并生成模板')
  await answerDialog(page, '确认创建')
  await tap(page, '上一步')
  await idea.fill('')
  await page.touchscreen.tap(200, 20)
  await answerDialog(page, '已填写的内容不会保留', '继续创作')
  await tap(page, '继续使用当前模板')
  await expect(page.getByText('模板设定')).toBeVisible()
})
