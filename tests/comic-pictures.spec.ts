import type { Page } from '@playwright/test'
import { comicFile, comicRequests, expectText, openComic, shotIn } from './comics'
import { drag, middleOf, near } from './drag'
import { button, expect, errorAfterSuccess, numeric, timeoutAfterSuccess, test, type Service } from './scene'
import { setAppVisible } from './show-app'

const file = comicFile

/** Opens the second page of a comic. Its pictures are not drawn yet, and no scene (the place they show) is chosen. */
async function openSecondPage(page: Page, service: Service) {
  await openComic(page, service)
  await expect(shotIn(page, 1)).toBeVisible()
  await button(page, '下一页').click()
  await expect(button(page, '生成')).toHaveCount(3)
}
const generateButton = (page: Page, number: number) => button(page, '生成').nth(number - 1)

async function chooseScene(page: Page, name: string) {
  await expectText(page, '请先为镜头选择场景')
  await button(page, `选择${name}`).click()
  await expectText(page, `已选择场景「${name}」`)
}

test('AI cannot draw a comic shot until the shot has a scene and the previous shot was drawn or requested', async ({
  page,
  service,
}) => {
  await openSecondPage(page, service)
  await generateButton(page, 3).click()
  await chooseScene(page, '灯棚')
  await generateButton(page, 3).click()
  await expectText(page, '前置镜头（第2页镜头#2）未生成且未加入队列，请先将前置镜头加入队列。')
  expect(await comicRequests(service, 'generate_shot_image')).toEqual([])
  expect(await comicRequests(service, 'update_shot')).toEqual([])
})

test('a comic picture that failed to load can be retried in its slot', async ({ page, service }) => {
  await page.route('**/uploads/drawn/*/shot/**', (route) => route.abort(), { times: 1 })
  await openComic(page, service)
  const pictures = page.locator('img[src*="/shot/"]')
  await expect(pictures).toHaveCount(2)
  await button(page, '加载失败，点击重试').tap()
  await expect(pictures).toHaveCount(3)
  await expect(button(page, '加载失败，点击重试')).toBeHidden()
})

test('a requested comic picture waits in the queue until AI has drawn it, and its scene is saved first', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await service.set('comicRenderPolls', 1000)
  await openSecondPage(page, service)
  await generateButton(page, 1).click()
  await chooseScene(page, '灯棚')

  await service.setNextReply({ file, action: 'update_shot', status: 502, body: '<html>' })
  await generateButton(page, 1).click()
  await expect.poll(async () => (await comicRequests(service, 'update_shot')).length).toBe(1)
  await expect(generateButton(page, 1)).toBeEnabled()
  expect(await comicRequests(service, 'generate_shot_image')).toEqual([])

  await generateButton(page, 1).click()
  await button(page, '确认').click()
  await expectText(page, '镜头 #1 已加入生成队列')
  expect((await comicRequests(service, 'update_shot')).at(-1)).toMatchObject({
    shot_id: numeric(4),
    selected_scene_id: numeric(2),
  })
  await button(page, '生成队列 1').click()
  await button(page, '为什么等待？').click()
  await expectText(page, '等待原因')
  await button(page, '知道了').click()
  await button(page, '关闭').click()

  await service.set('comicRenders.1.polls', 1)
  await service.setNextReply({ file, status: 502, body: '<html>', times: 4 })
  await expect(async () => {
    await page.clock.runFor(2000)
    expect(await page.locator('img[src*="/shot/"]').isVisible()).toBe(true)
  }).toPass()
  await shotIn(page, 1).click()
  await expect(button(page, '重新生成')).toBeEnabled()
})

test('a comic picture is paid for once even if the service replies with an error, and can be removed from the queue', async ({
  page,
  service,
}) => {
  await service.set('comicRenderPolls', 1000)
  await openComic(page, service)
  await shotIn(page, 2).click()
  await button(page, '重新生成').click()
  const yes = button(page, '确认')
  await expect(yes).toBeVisible()
  await service.setNextReply({ file, action: 'generate_shot_image', ...errorAfterSuccess })
  await yes.click()
  await expectText(page, '镜头 #2 已加入生成队列')
  await expect(button(page, '生成中...')).toBeDisabled()
  expect(await comicRequests(service, 'confirm_comic_billing')).toHaveLength(1)

  const float = button(page, '生成队列 1')
  const { x, y } = (await float.boundingBox())!
  for (const finger of [false, true]) {
    const from = (await float.boundingBox())!
    await drag(page, { x: from.x + 20, y: from.y + 20 }, { x: from.x - 30, y: from.y - 180 }, finger)
  }
  expect(await float.boundingBox()).toMatchObject(near(x - 100, y - 400))
  await expect(page.getByRole('dialog')).toBeHidden()
  // The button can be used even where it covers the header, but stays below the status bar of the phone.
  await page.addStyleTag({ content: ':root { --safe-top: 48px }' })
  await drag(page, await middleOf(float), { x: 200, y: 30 })
  expect((await float.boundingBox())!.y).toBeCloseTo(48)
  await float.click()
  await button(page, '移出队列').click()
  await expectText(page, '暂无生成任务')
  await button(page, '关闭').click()
  await expect(button(page, '重新生成')).toBeEnabled()
})

test('a requested comic picture can be removed from the queue while the page is loaded again after a return to the app', async ({
  page,
  service,
}) => {
  await service.set('comicRenderPolls', 1000)
  await openComic(page, service)
  await shotIn(page, 2).click()
  await button(page, '重新生成').click()
  await button(page, '确认').click()
  await expectText(page, '镜头 #2 已加入生成队列')
  await setAppVisible(page, false)
  await service.setNextReply({ file, action: 'select_page', held: true })
  await setAppVisible(page, true)
  await button(page, '生成队列 1').click()
  await button(page, '移出队列').click()
  await expectText(page, '暂无生成任务')
  await service.release()
})

test('when the user changes a part of a picture, the marked area and the description survive a tap outside the sheet', async ({
  page,
  service,
}) => {
  await service.set('comicEditStatus', 'pending')
  await openComic(page, service)
  await shotIn(page, 1).click()
  await button(page, '局部编辑').click()
  const picture = page.getByRole('img', { name: '涂抹要修改的部分' })
  const clear = button(page, '清空蒙版')
  await expect(clear).toBeDisabled()
  const { x, y } = (await picture.boundingBox())!
  await drag(page, { x: x + 40, y: y + 40 }, { x: x + 200, y: y + 60 })
  await page.getByLabel('笔刷').click({ position: { x: 100, y: 1 } })
  await drag(page, { x: x + 40, y: y + 90 }, { x: x + 200, y: y + 100 })
  await page.getByLabel('编辑描述').fill('把灯改成红色')
  await page.mouse.click(200, 20)
  await expect(picture).toBeHidden()

  await shotIn(page, 2).click()
  await button(page, '局部编辑').click()
  await expect(clear).toBeDisabled()
  await page.goBack()
  await shotIn(page, 1).click()
  await button(page, '局部编辑').click()
  await expect(page.getByLabel('编辑描述')).toHaveValue('把灯改成红色')
  await expect(clear).toBeEnabled()
  await button(page, '提交编辑').click()
  await button(page, '确认').click()
  await expectText(page, '局部编辑已加入队列')
  const [{ edit_prompt, mask_image }] = await comicRequests(service, 'edit_shot_image')
  expect(edit_prompt).toBe('把灯改成红色')
  expect(mask_image).toMatch(/^data:image\/png;base64,.{500}/)
  await expect(button(page, '生成中...')).toBeDisabled()
})

test('unsaved texts for a comic shot, for a change to its picture and for a scene are still there after a reload', async ({
  page,
  service,
}) => {
  const sheets = [
    { open: ['镜头配置'], field: '天气', words: '江面起雾' },
    { open: ['局部编辑'], field: '编辑描述', words: '把灯改成红色' },
    { open: ['页面', '场景', '+ 新建场景'], field: '场景名称', words: '雾中的码头' },
  ]
  await openComic(page, service)
  for (const visit of ['first', 'second']) {
    await shotIn(page, 1).click()
    for (const { open, field, words } of sheets) {
      for (const name of open) await button(page, name).click()
      if (visit === 'first') await page.getByLabel(field).fill(words)
      else await expect(page.getByLabel(field)).toHaveValue(words)
      if (open.length === 1) await page.goBack()
    }
    if (visit === 'first') await page.reload()
  }
  await button(page, '保存场景').click()
  await expectText(page, '场景已创建')
  await button(page, '+ 新建场景').click()
  await expect(page.getByLabel('场景名称')).toHaveValue('')
})

test('closing the sheet with ✕ keeps the text for a change to a comic picture and for a new scene', async ({
  page,
  service,
}) => {
  await openComic(page, service)
  await shotIn(page, 1).click()
  const change = page.getByLabel('编辑描述')
  await button(page, '局部编辑').click()
  await change.fill('把灯改成红色')
  await button(page, '关闭').click()
  await button(page, '局部编辑').click()
  await expect(change).toHaveValue('把灯改成红色')
  await button(page, '取消').click()
  await button(page, '局部编辑').click()
  await expect(change).toHaveValue('')
  await button(page, '取消').click()

  for (const name of ['页面', '场景', '+ 新建场景']) await button(page, name).click()
  const description = page.getByLabel('补充描述')
  await description.fill('退潮以后，码头只剩一盏灯。')
  await page.getByRole('dialog', { name: '新建场景' }).getByRole('button', { name: '关闭' }).click()
  await button(page, '+ 新建场景').click()
  await expect(description).toHaveValue('退潮以后，码头只剩一盏灯。')
  await page.goBack()

  // The sheet of a saved scene asks, because there is no other way to get the saved text back.
  const close = page.getByRole('dialog', { name: '编辑场景' }).getByRole('button', { name: '关闭' })
  await button(page, '查看').first().click()
  const saved = await description.inputValue()
  await description.fill('涨潮了。')
  await close.click()
  await button(page, '继续创作').click()
  await expect(description).toHaveValue('涨潮了。')
  await close.click()
  await page.getByRole('dialog', { name: '提示' }).getByRole('button', { name: '关闭' }).click()
  await button(page, '查看').first().click()
  await expect(description).toHaveValue(saved)
})

test('if the device cannot send the marked part of a picture, AI redraws the whole picture from the description', async ({
  page,
  service,
}) => {
  await page.addInitScript(() => {
    HTMLCanvasElement.prototype.toDataURL = () => 'data:,'
  })
  await openComic(page, service)
  await shotIn(page, 1).click()
  await button(page, '局部编辑').click()
  await page.getByRole('img', { name: '涂抹要修改的部分' }).click()
  await page.getByLabel('编辑描述').fill('把灯改成红色')
  await button(page, '提交编辑').click()
  await expectText(page, '蒙版不可用，将按文字描述重绘整张图')
  await button(page, '确认').click()
  await expectText(page, '局部编辑已加入队列')
  expect(await comicRequests(service, 'edit_shot_image')).toMatchObject([{ mask_image: '' }, {}])
})

test('an earlier picture of a comic shot can be restored, even if the reply is lost', async ({
  page,
  service,
}) => {
  const earlier = '/api/comics/earlier.png'
  const now = await service.get('comicShots.1.shot_image_url')
  await service.set('comicShots.1.drawn', [earlier, now])
  await openComic(page, service)
  await shotIn(page, 1).click()
  await button(page, '历史记录').click()
  await expectText(page, '历史记录（镜头#1）')
  await service.setNextReply({ file, action: 'apply_shot_history', ...timeoutAfterSuccess })
  const pictures = page.getByRole('dialog').getByRole('button', { name: '#' })
  await pictures.last().click()
  await expectText(page, '已切换到历史版本')
  expect(await service.get('comicShots.1.shot_image_url')).toBe(earlier)

  await shotIn(page, 2).click()
  await button(page, '历史记录').click()
  await expect(pictures).toHaveCount(1)
})

test('scenes for a comic can be created, found and deleted, and a lost reply creates no second one', async ({
  page,
  service,
}) => {
  await openComic(page, service)
  await button(page, '页面').click()
  await button(page, '场景').click()
  await expectText(page, '石阶尽头')
  await button(page, '收起子场景 ▲').first().click()
  await expect(page.getByText('石阶尽头')).toBeHidden()

  await button(page, '+ 新建场景').click()
  await button(page, '保存场景').click()
  await expectText(page, '请输入场景名称')
  await page.getByLabel('场景名称').fill('雾中的码头')
  await page.getByRole('button', { name: '顶层主场景' }).click()
  await page.getByText('北渡口', { exact: true }).last().click()
  await service.setNextReply({ file, action: 'save_scene', ...timeoutAfterSuccess })
  await button(page, '保存场景').click()
  await expectText(page, '场景已创建')
  expect(await comicRequests(service, 'save_scene')).toMatchObject([{ scene_id: 0, parent_id: 1 }])

  await page.getByPlaceholder('搜索场景').fill('雾中')
  await button(page, '搜索').click()
  await button(page, '查看').click()
  await service.setNextReply({ file, action: 'delete_scene', held: true })
  await button(page, '删除').click()
  await button(page, '确定').click()
  await page.goBack()
  await button(page, '+ 新建场景').click()
  await page.getByLabel('场景名称').fill('灯塔')
  await service.release()
  await expectText(page, '场景已删除')
  await expectText(page, '暂无场景')
  await button(page, '保存场景').click()
  await expectText(page, '场景已创建')
})

test('a character in a comic shot can get a portrait from the last page of a long list', async ({
  page,
  service,
}) => {
  await service.set('comicShots.1.action_roles_json', [{ character_id: 4, portrait_id: 0, action: '提灯' }])
  await openComic(page, service)
  await shotIn(page, 1).click()
  await button(page, '镜头配置').click()
  await page.getByRole('button', { name: '选择立绘' }).click()
  await expectText(page, '第 1/3 页')
  await button(page, '下一页').last().click()
  await button(page, '下一页').last().click()
  await expect(page.getByRole('button', { name: /^立绘 / })).toHaveCount(1)
  await expect(button(page, '下一页').last()).toBeDisabled()
  await button(page, '立绘 41').click()
  await button(page, '保存').click()
  await expectText(page, '镜头已保存')
  const [{ action_roles_json }] = await comicRequests(service, 'update_shot')
  expect(action_roles_json[0].portrait_id).toBeGreaterThan(0)
})
