import type { Page } from '@playwright/test'
import { logIn } from './log-in'
import { draw, withLocation } from './picture'
import { expireLogin, expect, errorAfterSuccess, signIn, test, type Service } from './scene'

const file = 'writing_community.php'
const community = (page: Page) => page.frameLocator('iframe[title=创作社区]:visible')
const button = (page: Page, name: string) => community(page).getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => community(page).getByRole('textbox', { name, exact: true })

const routes = {
  manuscript: '/writing/manuscripts?compose=1',
  topic: '/writing?kind=discussion&compose=1',
  proposedTopic: '/writing?kind=discussion&compose=1&topic=镇上的钟',
  help: '/writing/help?compose=1',
  answer: '/writing?kind=discussion&post=10&compose=answer',
}
async function compose(page: Page, what: keyof typeof routes) {
  // Opening an empty page first makes the app restart.
  await page.goto('about:blank')
  await page.goto(`/#/pages/webview/webview?community=${encodeURIComponent(routes[what])}`)
  await expect(button(page, '退出编辑')).toBeVisible()
}
async function addPhotos(page: Page, count: number, type = 'image/png') {
  const buffer = await draw(page, { width: 40, height: 40 })
  const photos = Array.from({ length: count }, (_, number) => ({
    name: `photo-${number}`,
    mimeType: type,
    buffer,
  }))
  await community(page).locator('input[type=file]').setInputFiles(photos)
}
const postsWithTitle = async (service: Service, title: string) =>
  Object.values<any>(await service.get('posts')).filter((post) => post.title === title)

test.beforeEach(({ page, service }) => signIn(page, service))

test('texts that are missing or too long are reported beside their fields, and the first one gets the focus', async ({
  page,
}) => {
  await compose(page, 'topic')
  const title = field(page, '话题标题')
  await title.fill('题'.repeat(31))
  await field(page, '正文').fill('一')
  await button(page, '发布话题').tap()
  await expect(community(page).getByText('标题最多 30 字')).toBeVisible()
  await expect(title).toBeFocused()
  await title.fill('🌧️'.slice(0, 2).repeat(30))
  await expect(community(page).getByText('标题最多 30 字')).toBeHidden()

  await compose(page, 'help')
  await button(page, '提交审核').tap()
  for (const text of ['请填写标题', '请填写求助详情'])
    await expect(community(page).getByText(text)).toBeVisible()
  await expect(field(page, '求助标题')).toBeFocused()

  await compose(page, 'manuscript')
  await field(page, '事件标题').fill('灯塔')
  await field(page, '原稿').fill('退潮以后，')
  const note = community(page).locator('summary')
  await note.tap()
  await field(page, '编辑评语').fill('评'.repeat(2001))
  await note.tap()
  await button(page, '提交稿件').tap()
  await expect(community(page).getByText('编辑评语最多 2000 字')).toBeVisible()
  await expect(field(page, '编辑评语')).toBeFocused()
})

test('a draft takes up to nine readable photos, and keeps them when the composer or the community is closed', async ({
  page,
}) => {
  const address = `/#/pages/webview/webview?community=${encodeURIComponent('/writing/manuscripts')}`
  await page.goto(address)
  await button(page, '提交稿件').tap()
  const photos = community(page).getByRole('button', { name: /^编辑.*图片$/ })
  await addPhotos(page, 7)
  await expect(photos).toHaveCount(7)
  await addPhotos(page, 10)
  await expect(photos).toHaveCount(9)
  await expect(community(page).getByText('最多可添加 9 张图片。')).toBeVisible()

  await photos.last().tap()
  await button(page, '设为封面').tap()
  await button(page, '移除').tap()
  await expect(photos).toHaveCount(8)
  await addPhotos(page, 1, 'image/gif')
  await expect(community(page).getByText('请选择 JPG、PNG 或 WebP 图片。')).toBeVisible()
  const text = { name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('no picture') }
  await community(page).locator('input[type=file]').setInputFiles(text)
  await expect(community(page).getByText('图片无法读取，请重新选择')).toBeVisible()
  await button(page, '退出编辑').tap()
  await button(page, '提交稿件').tap()
  await expect(photos).toHaveCount(8)
  await page.goto('/#/pages/index/index')
  await page.goto(address)
  await button(page, '提交稿件').tap()
  await expect(photos).toHaveCount(8)
})

test('the message that a topic has too many photos is not hidden below them', async ({ page }) => {
  await compose(page, 'topic')
  await addPhotos(page, 10)
  const message = (await community(page).getByText('最多可添加 9 张图片。').boundingBox())!
  const submit = (await button(page, '发布话题').boundingBox())!
  expect(message.y + message.height).toBeLessThan(submit.y)
})

test('the bounty of a request for help is reserved only once if the reply was lost and the request is sent again', async ({
  page,
  service,
}) => {
  const before = await service.get('chirpBalances.1')
  await compose(page, 'help')
  await field(page, '求助标题').fill('灯塔怎么熄')
  await field(page, '求助详情').fill('写了三版都像意外。')
  await community(page).getByRole('spinbutton', { name: '求助赏金' }).fill('15')
  await expect(
    community(page).getByText('将冻结 15 啾币，平台抽成 10%，最佳回答预计到账 13.5 啾币。'),
  ).toBeVisible()

  // The reply is lost, and the list in which the composer looks for the new post fails to load.
  await service.setNextReply({ file, action: 'create', lose: true, held: true })
  await button(page, '提交审核').tap()
  await expect(button(page, '退出编辑')).toBeDisabled()
  await page.evaluate(() => {
    history.back()
    return new Promise<void>((done) => addEventListener('popstate', () => done(), { once: true }))
  })
  await expect.poll(() => service.requests(file, 'create')).toHaveLength(1)
  await service.setNextReply({ file, action: 'list', drop: true })
  await service.release()
  await expect(community(page).getByText('网络连接失败，请稍后重试')).toBeVisible()
  await expect(field(page, '求助详情')).toHaveValue('写了三版都像意外。')

  await compose(page, 'help')
  await expect(field(page, '求助标题')).toHaveValue('灯塔怎么熄')
  await button(page, '提交审核').tap()
  await expect(community(page).getByRole('heading', { name: '灯塔怎么熄' })).toBeVisible()
  expect(await postsWithTitle(service, '灯塔怎么熄')).toHaveLength(1)
  expect(await service.get('chirpBalances.1')).toMatchObject({
    available: before.available - 15,
    frozen: before.frozen + 15,
  })
  await compose(page, 'help')
  await expect(field(page, '求助标题')).toHaveValue('')

  await field(page, '求助标题').fill('灯塔怎么亮')
  await field(page, '求助详情').fill('写了三版都像巧合。')
  await service.setNextReply({ file, action: 'create', ...errorAfterSuccess })
  await button(page, '提交审核').tap()
  await expect(community(page).getByRole('heading', { name: '灯塔怎么亮' })).toBeVisible()
  expect(await postsWithTitle(service, '灯塔怎么亮')).toHaveLength(1)
})

test('an unfinished manuscript and an unfinished topic are restored after a restart of the app', async ({
  page,
}) => {
  await compose(page, 'manuscript')
  await field(page, '原稿').fill('　　退潮以后，')
  await compose(page, 'topic')
  await field(page, '正文').fill('写到一半')
  await button(page, '退出编辑').tap()
  // This link proposes a title for a new topic. The user already has an unfinished topic, so the app opens that one
  // and adds the title.
  await compose(page, 'proposedTopic')
  await expect(field(page, '话题标题')).toHaveValue('镇上的钟')
  await field(page, '话题标题').fill('怎么写')
  await button(page, '退出编辑').tap()
  await compose(page, 'manuscript')
  await expect(field(page, '原稿')).toHaveValue('　　退潮以后，')
  await compose(page, 'topic')
  await expect(field(page, '话题标题')).toHaveValue('怎么写')
  await expect(field(page, '正文')).toHaveValue('写到一半')
})

test('if the user edits or sends a draft in a second window of the community, the first window is up to date as well', async ({
  page,
}) => {
  const answer = field(page, '回答')
  const photos = community(page).getByRole('button', { name: /^编辑.*图片$/ })
  const heading = community(page).getByRole('heading', { name: '大家怎么记录突然冒出来的句子' })
  async function reopenInSecondWindow() {
    await community(page).getByRole('button', { name: '查看 昼寝 的主页' }).tap()
    await page.getByText('大家怎么记录突然冒出来的句子').last().tap()
    await button(page, '写回答').tap()
  }
  async function returnToFirstWindow() {
    await button(page, '返回创作圈').tap()
    await page.getByText('用户主页').waitFor()
    await page.goBack()
    await button(page, '写回答').tap()
  }

  await page.goto(
    `/#/pages/webview/webview?community=${encodeURIComponent('/writing?kind=discussion&post=10')}`,
  )
  await button(page, '写回答').tap()
  await answer.fill('甲')
  await addPhotos(page, 2)
  await expect(photos).toHaveCount(2)
  await button(page, '退出编辑').tap()
  await reopenInSecondWindow()
  await expect(answer).toHaveValue('甲')
  await answer.fill('甲乙')
  await photos.first().tap()
  await button(page, '移除').tap()
  await expect(photos).toHaveCount(1)
  await button(page, '退出编辑').tap()
  await returnToFirstWindow()
  await expect(answer).toHaveValue('甲乙')
  await expect(photos).toHaveCount(1)

  await button(page, '退出编辑').tap()
  await reopenInSecondWindow()
  await button(page, '发布回答').tap()
  await expect(community(page).getByRole('article', { name: '回答正文' })).toBeVisible()
  await page.goBack()
  await expect(heading).toBeVisible()
  await returnToFirstWindow()
  await expect(answer).toHaveValue('')
})

test('an answer of two photos can be published, and appears among the other answers', async ({ page }) => {
  const route = encodeURIComponent('/writing?kind=discussion&post=10')
  await page.goto(`/#/pages/webview/webview?community=${route}`)
  const answers = community(page).getByRole('heading', { name: /个回答/ })
  const count = parseInt(await answers.innerText())
  await button(page, '写回答').tap()
  await addPhotos(page, 2)
  await button(page, '预览').tap()
  await expect(community(page).getByText('2 张')).toBeVisible()
  await button(page, '返回编辑').tap()
  await expect(field(page, '回答')).toBeVisible()
  await button(page, '预览').tap()
  await button(page, '发布回答').tap()

  const photos = community(page).getByRole('button', { name: /张配图/ })
  await expect(photos).toHaveCount(2)
  await button(page, '上一条').tap()
  await expect(photos).toHaveCount(0)
  await button(page, '下一条').tap()
  await expect(photos).toHaveCount(2)
  // No row of photos has a gap.
  const rightEdges = await photos.evaluateAll((all) =>
    all.map((photo) => photo.getBoundingClientRect().right),
  )
  expect(new Set(rightEdges).size).toBe(1)
  await page.evaluate(() => history.back())
  await expect(answers).toHaveText(`${count + 1} 个回答`)
})

test('a chapter that is imported in place of the text of a manuscript is cut off at the maximum length', async ({
  page,
}) => {
  await compose(page, 'manuscript')
  await field(page, '原稿').fill('旧的一行')
  await button(page, '导入章节').tap()
  await button(page, '雾都修表匠 ›').tap()
  await community(page)
    .getByRole('button', { name: /25000 字/ })
    .tap()
  await expect(community(page).getByText('替换时只填入章节前 20000 字，正文上限为 20000 字。')).toBeVisible()
  await button(page, '替换正文').tap()
  await expect(community(page).getByText('20000 / 20000')).toBeVisible()
  await expect(field(page, '原稿')).not.toContainText('旧的一行')
})

test('after pasting a long manuscript the author can go on typing behind it', async ({ page }) => {
  await compose(page, 'manuscript')
  const text = field(page, '原稿')
  await text.tap()
  await page.keyboard.type('序。')
  await page.keyboard.press('Home')
  await page.keyboard.insertText('灯塔的光扫过水面。\n'.repeat(1500))
  // With a text this long a <textarea> reacts too slowly to input methods, so another element replaces it.
  await expect(text).not.toHaveJSProperty('tagName', 'TEXTAREA')
  await page.keyboard.type('正文')
  await expect(text).toContainText(/水面。\s正文序。$/)
  await expect(community(page).getByText('15004 / 20000')).toBeVisible()
})

test('an answer stays in the composer if the login expires or its topic was deleted', async ({
  page,
  service,
}) => {
  await compose(page, 'answer')
  const answer = field(page, '回答')
  await answer.fill('随手记在收据背面。')
  await expireLogin(page, service)
  await button(page, '发布回答').tap()
  await logIn(page)
  await expect(answer).toHaveValue('随手记在收据背面。')

  const topic = await service.get('posts.10')
  await service.set('posts.10', undefined)
  await button(page, '发布回答').tap()
  await expect(community(page).getByText('话题不存在或已删除')).toBeVisible()
  await expect(answer).toHaveValue('随手记在收据背面。')

  await service.set('posts.10', topic)
  await button(page, '发布回答').evaluate((button: HTMLElement) => [button.click(), button.click()])
  await expect(button(page, '退出编辑')).toBeHidden()
  const answers = Object.values<any>(await service.get('postReplies'))
  expect(answers.filter(({ body }) => body === '随手记在收据背面。')).toHaveLength(1)
})

test('a request for help cannot be submitted with an empty or past deadline', async ({ page, service }) => {
  await compose(page, 'help')
  await field(page, '求助标题').fill('灯塔怎么熄')
  await field(page, '求助详情').fill('写了三版都像意外。')
  const deadline = community(page).getByLabel('征答截止时间').last()
  for (const chosen of ['', '2020-01-01T20:00']) {
    await deadline.fill(chosen)
    await button(page, '提交审核').tap()
    await expect(community(page).getByText('请选择晚于当前时间的征答截止时间')).toBeVisible()
    await expect(deadline).toBeFocused()
    await button(page, '关闭提示').tap()
  }
  expect(await service.requests(file, 'create')).toHaveLength(0)
})

test('a chapter that arrives after the import sheet was closed is not inserted', async ({
  page,
  service,
}) => {
  await compose(page, 'manuscript')
  await button(page, '导入章节').tap()
  await button(page, '雾都修表匠 ›').tap()
  await service.setNextReply({ file: 'writing_chapter_source.php', action: 'read', held: true })
  const read = page.waitForResponse(/action=read/)
  await community(page)
    .getByRole('button', { name: /5000 字/ })
    .first()
    .tap()
  await button(page, '关闭章节选择').tap()
  await service.release()
  await (await read).finished()
  await expect(community(page).getByRole('dialog')).toBeHidden()
  await expect(field(page, '原稿')).toHaveValue('')

  await button(page, '导入章节').tap()
  await button(page, '雾都修表匠 ›').tap()
  await community(page)
    .getByRole('button', { name: /· .* 0 字/ })
    .tap()
  await expect(community(page).getByText('这个章节还没有正文')).toBeVisible()
  await community(page)
    .getByRole('button', { name: /5000 字/ })
    .first()
    .tap()
  await expect(community(page).getByText('5000 / 20000')).toBeVisible()
})

test('the location is removed from a photo before it is uploaded', async ({ page, service }) => {
  const photo = await draw(page, { width: 40, height: 30 })
  await compose(page, 'topic')
  await field(page, '话题标题').fill('窗外的塔')
  await field(page, '正文').fill('每天早上都看得到。')
  const buffer = withLocation(photo)
  await community(page)
    .locator('input[type=file]')
    .setInputFiles({ name: 'tower.jpg', mimeType: 'image/jpeg', buffer })
  await expect(community(page).getByRole('button', { name: '编辑封面图片' })).toBeVisible()
  await button(page, '发布话题').tap()
  await expect.poll(() => service.requests(file, 'create')).toHaveLength(1)
  const [{ body }] = await service.requests(file, 'create')
  expect(JSON.stringify(body)).toContain(`"size":${photo.length},`)
})
