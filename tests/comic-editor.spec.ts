import type { Page } from '@playwright/test'
import { comicFile, comicRequests, expectText, openComic, shotIn } from './comics'
import { drag, middleOf } from './drag'
import { logIn } from './log-in'
import { button, expireLogin, expect, errorAfterSuccess, numeric, test, type Service } from './scene'
import { setAppVisible } from './show-app'

const count = async (service: Service, action: string) => (await comicRequests(service, action)).length

async function choosePage(page: Page, number: number) {
  await button(page, '页面').click()
  await button(page, `第 ${number} 页`).click()
}

async function askForSplit(page: Page) {
  await button(page, '一键分镜').click()
  await button(page, '确认并开始分镜').click()
  await expectText(page, '本次一键分镜将消耗 3000 字包。')
}

test('splitting a chapter into comic shots is paid for once, and continues if the user leaves the editor meanwhile', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await service.set('comicSplitPolls', 1000)
  await openComic(page, service, 12)
  const split = page.url()
  await expectText(page, '开始创作你的漫画')
  await askForSplit(page)

  const balance = await service.get('users.1.word_count')
  await expect(page.getByRole('checkbox', { name: '使用免费机会（剩余 1 次）' })).toBeChecked()
  await expectText(page, `扣费后余额：${balance}`)
  await page.getByRole('checkbox').uncheck()
  await expectText(page, `扣费后余额：${balance - 3000}`)

  await service.setNextReply({ file: comicFile, action: 'confirm_comic_billing', held: true })
  await button(page, '确认').dblclick()
  await service.release()
  await expectText(page, '正在生成漫画分镜')
  expect(await count(service, 'confirm_comic_billing')).toBe(1)
  expect(await service.get('users.1.word_count')).toBe(balance - 3000)

  await button(page, '返回').click()
  await button(page, '离开').click()
  await expect(page.getByText('正在生成漫画分镜')).toBeHidden()
  await page.goto(split)
  await expectText(page, '正在生成漫画分镜')
  await service.set('comicSplits.4.polls', 1)
  const looks = await count(service, 'check_split_status')
  await page.clock.runFor(10_000)
  await expect.poll(() => count(service, 'check_split_status')).toBe(looks + 1)

  await page.clock.runFor(10_000)
  await expectText(page, '分镜完成：共 3 页，9 个镜头')
  expect(await count(service, 'check_split_status')).toBe(looks + 2)
  await expect(shotIn(page, 3)).toBeVisible()
})

test('the Back button declines the price of splitting a chapter into comic shots, and the comic stays as it was', async ({
  page,
  service,
}) => {
  await openComic(page, service, 12)
  await askForSplit(page)
  await page.goBack()
  await expectText(page, '分镜失败：已取消')
  await expect(button(page, '一键分镜')).toBeEnabled()
  expect(await count(service, 'confirm_comic_billing')).toBe(0)
})

for (const [what, styles, shown, sent] of [
  ['keeps its drawing style if there are no styles to choose from', [], '选择画风', 'korean_webtoon'],
  [
    'gets the first drawing style of the list if its own no longer exists',
    [{ key: 'ink', name: '水墨' }],
    '水墨',
    'ink',
  ],
  ['can use a drawing style of which the service sends only the name', ['水墨'], '水墨', '水墨'],
] as const)
  test(`a comic ${what}, even if the user closes the dialog 一键分镜 and opens it again`, async ({
    page,
    service,
  }) => {
    await service.setNextReply({
      file: comicFile,
      action: 'list_styles',
      body: { code: 200, data: { styles } },
    })
    await openComic(page, service, 12)
    await button(page, '一键分镜').click()
    await expect(button(page, shown)).toBeVisible()
    await button(page, '取消').click()
    await button(page, '一键分镜').click()
    await expect(button(page, shown)).toBeVisible()
    await button(page, '确认并开始分镜').click()
    await expectText(page, '确认生成')
    expect(await comicRequests(service, 'update_project_meta')).toMatchObject([{ style_key: sent }])
  })

test('comic shots that were paid for appear even if the service has replied with an error', async ({
  page,
  service,
}) => {
  await service.set('comicSplitPolls', 0)
  await openComic(page, service, 12)
  await askForSplit(page)
  await service.setNextReply({ file: comicFile, action: 'ai_split_shots', ...errorAfterSuccess })
  await button(page, '确认').click()
  await expectText(page, '分镜完成：共 3 页，9 个镜头')
  expect(await count(service, 'ai_split_shots')).toBe(2)
})

test('if the service could not split a chapter into comic shots, the user can try again without paying twice', async ({
  page,
  service,
}) => {
  await service.set('freeComicWork.1.split', 0)
  await openComic(page, service, 12)
  await askForSplit(page)
  await expectText(page, '当前免费机会已用完，将扣除字包。')
  const balance = await service.get('users.1.word_count')
  await service.setNextReply({
    file: comicFile,
    action: 'ai_split_shots',
    body: { code: 500, msg: '服务繁忙' },
  })
  await button(page, '确认').click()
  await expectText(page, '分镜失败：服务繁忙')
  await page.reload()
  await button(page, '一键分镜').click()
  await button(page, '确认并开始分镜').click()
  await expectText(page, '正在生成漫画分镜')
  expect(await service.get('users.1.word_count')).toBe(balance - 3000)
})

test('the comic page that was opened last stays open when the reply for another page arrives late', async ({
  page,
  service,
}) => {
  const second = { id: 70, shot_no: 70, slot_index: 0, shot_type: '特写', camera_angle: '俯视' }
  await openComic(page, service)
  await expect(shotIn(page, 1)).toBeVisible()
  await service.setNextReply({ file: comicFile, action: 'select_page', held: true })
  await button(page, '下一页').click()
  const late = page.waitForResponse((reply) => reply.request().postDataJSON()?.page_id == 1)
  await service.setNextReply({ file: comicFile, action: 'select_page', held: true })
  await choosePage(page, 1)
  await service.setNextReply({
    file: comicFile,
    action: 'select_page',
    body: { code: 200, data: { shots: [second] } },
  })
  await choosePage(page, 2)
  await expect(shotIn(page, 70)).toBeVisible()
  await service.release()
  await late
  await expect(shotIn(page, 70)).toBeVisible()
  await expect(shotIn(page, 1)).toHaveCount(0)
})

test('a new comic page is added at the end, and a layout with fewer slots than the page has shots is refused', async ({
  page,
  service,
}) => {
  await service.set('comicShots.9.shot_image_url', await service.get('comicShots.1.shot_image_url'))
  await openComic(page, service)
  for (const turn of [1, 2]) {
    await button(page, '下一页').click()
    await expect(shotIn(page, 1), `${turn}`).toBeVisible()
  }
  await shotIn(page, 3).click()
  await expect(button(page, '重新生成')).toBeVisible()
  await button(page, '新建页').click()
  await expectText(page, '空白页')
  await expect(button(page, '重新生成')).toBeHidden()
  await button(page, '+ 新建页').click()
  await expectText(page, '页面已创建')
  await expectText(page, '#1')
  await expect(shotIn(page, 1)).toHaveCount(0)

  await button(page, '页面').click()
  const layout = page.getByRole('listitem').filter({ hasText: '第 1 页' }).getByText('（3格）')
  await layout.click()
  await page
    .getByRole('button', { name: /（2格）/ })
    .first()
    .click()
  await expectText(page, '新布局只有 2 格，少于当前 3 个镜头，请先删除多余镜头')
  expect(await count(service, 'set_page_layout')).toBe(0)
  await expect(layout).toBeVisible()

  await button(page, '收起').click()
  await button(page, '上一页').click()
  await expect(shotIn(page, 1)).toBeVisible()
})

test('a comic that failed to load can be retried, and does not look like an empty one', async ({
  page,
  service,
}) => {
  const gateway = { status: 502, body: '<html><title>Bad Gateway</title></html>' }
  await service.setNextReply({ file: comicFile, action: 'list_pages', ...gateway })
  await openComic(page, service)
  await expectText(page, '加载工程失败：HTTP 502')
  await expect(button(page, '一键分镜')).toHaveCount(0)
  await service.setNextReply({ file: comicFile, action: 'select_page', ...gateway })
  await button(page, '加载失败，点击重试').click()
  await expectText(page, 'HTTP 502')
  await expect(page.getByText('#1')).toHaveCount(0)
  await button(page, '加载失败，点击重试').click()
  await expect(shotIn(page, 1)).toBeVisible()
})

test('the comic of a deleted chapter shows an error without a retry button', async ({ page, service }) => {
  await openComic(page, service, 99_999)
  await expectText(page, '加载工程失败：章节不存在或已被删除')
  await expect(button(page, '返回')).toHaveCount(2)
  await expect(button(page, '加载失败，点击重试')).toHaveCount(0)
})

test('if a comic page was deleted on another device, the page before it opens', async ({ page, service }) => {
  await openComic(page, service)
  await expect(shotIn(page, 1)).toBeVisible()
  await service.set('comicPages.2.project_id', 0)
  await button(page, '下一页').click()
  await button(page, '加载失败，点击重试').click()
  await expect(shotIn(page, 1)).toBeVisible()
  await button(page, '页面').click()
  await expect(page.getByRole('listitem')).toHaveCount(2)
  await expect(button(page, '第 1 页')).toHaveAttribute('aria-current', 'true')
})

test('what the user has changed in a comic on another device is kept when they return to this one and change something else', async ({
  page,
  service,
}) => {
  await openComic(page, service)
  await button(page, '文字').click()
  await button(page, '+ 气泡').click()
  await page.getByPlaceholder('文字内容').fill('这盏灯，还你')
  await button(page, '关闭').click()
  await expect(button(page, '关闭')).toBeHidden()
  const [bubble] = Object.keys(await service.get('comicLayers')).slice(-1)
  const [role] = await service.get('comicShots.3.action_roles_json')

  await setAppVisible(page, false)
  await service.set(`comicLayers.${bubble}.content`, '你来得早了些')
  await service.set('comicPages.1.frame_json', { edges: { top: { style: 'double', width: 9 } } })
  await service.set('comicShots.3.action_roles_json', [{ ...role, action: '吹灭了灯' }])
  await setAppVisible(page, true)
  const from = await middleOf(button(page, '你来得早了些'))
  await drag(page, from, { x: from.x + 60, y: from.y + 100 }, true)
  await button(page, '边框').click()
  await button(page, '下边框').click()
  await button(page, '完成').click()
  await shotIn(page, 3).click()
  await button(page, '镜头配置').click()
  await page.getByLabel('天气（最多200字）').fill('雪')
  await button(page, '保存').click()
  await expectText(page, '镜头已保存')

  expect((await comicRequests(service, 'save_layer')).at(-1).content).toBe('你来得早了些')
  await expect
    .poll(() => service.get('comicPages.1.frame_json.edges'))
    .toMatchObject({ top: { width: numeric(9) }, bottom: { width: numeric(9) } })
  expect(await service.get('comicShots.3')).toMatchObject({
    scene_weather: '雪',
    action_roles_json: [{ action: '吹灭了灯' }],
  })
})

test('the user can add pictures to an empty comic page while it is loaded again after a return to the app', async ({
  page,
  service,
}) => {
  await service.set('comicShots', {})
  await openComic(page, service)
  await expect(page.getByText('点击添加')).toHaveCount(3)
  await setAppVisible(page, false)
  await service.setNextReply({ file: comicFile, action: 'select_page', held: true })
  await setAppVisible(page, true)
  await expect.poll(() => count(service, 'select_page')).toBe(2)
  await expect(page.getByText('点击添加')).toHaveCount(3)
  await service.release()
})

test('a chapter that was split into comic shots on another device is not split again without a question', async ({
  page,
  service,
}) => {
  await openComic(page, service, 12)
  await button(page, '一键分镜').click()
  const [project] = Object.keys(await service.get('comicProjects')).slice(-1)
  await service.set('comicPages.1.project_id', Number(project))
  await button(page, '确认并开始分镜').click()
  await expectText(page, '重新生成分镜会清空当前所有页面和镜头，是否继续？')
  await button(page, '取消').click()
  await expect(page.getByText('第 1 页')).toBeVisible()
  expect(await count(service, 'ai_split_shots')).toBe(0)
})

test('after an expired login, the user logs in and continues in the same editor', async ({
  page,
  service,
}) => {
  await openComic(page, service)
  await expect(shotIn(page, 1)).toBeVisible()
  await expireLogin(page, service)
  await button(page, '下一页').click()
  await logIn(page)
  await expect(page.getByText('镜头#1')).toBeVisible()
  await expect(button(page, '上一页')).toBeEnabled()
})

test('the list of pages is scrolled to the open page', async ({ page, service }) => {
  await openComic(page, service, 3)
  await choosePage(page, 15)
  await button(page, '页面').click()
  await expect(button(page, '第 15 页')).toBeInViewport()
})

test.describe('on a small phone with large text', () => {
  test.use({ isMobile: true, viewport: { width: 320, height: 568 } })

  test('the buttons that turn the page stay on the screen', async ({ page, service }) => {
    await openComic(page, service)
    // Android's web view enlarges all text in the same way if the phone's text size is 130 %.
    await page.addStyleTag({ content: 'html > body { -webkit-text-size-adjust: 130% !important }' })
    await expect(button(page, '下一页')).toBeInViewport({ ratio: 1 })
  })
})
