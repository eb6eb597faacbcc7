import type { Page } from '@playwright/test'
import { comicFile as file, comicRequests as sent, expectText, openComic, shotIn } from './comics'
import { drag, middleOf } from './drag'
import { logIn } from './log-in'
import { button, expireLogin, expect, test, type Service } from './scene'

async function open(page: Page, service: Service, chapter = 1) {
  await openComic(page, service, chapter)
  await expect(shotIn(page, 1)).toBeVisible()
}

const texts = ['这盏灯，还你', '你来得比我想的早一些']
/** Adds a bubble for each text. The text panel must be open. */
async function addBubbles(page: Page, contents: string[]) {
  for (const [index, content] of contents.entries()) {
    await button(page, '+ 气泡').click()
    await page.getByPlaceholder('文字内容').nth(index).fill(content)
  }
}

test('all frame lines of a comic page share one style, and the last change is saved even if the user turns to the next page', async ({
  page,
  service,
}) => {
  const frame = () => service.get('comicPages.1.frame_json')
  await page.clock.install()
  await open(page, service)
  await button(page, '边框').click()
  await button(page, '内部').click()
  await expect(button(page, '上边框')).toHaveAttribute('aria-pressed', 'false')
  await expect(button(page, '横向分隔线').first()).toHaveAttribute('aria-pressed', 'true')
  await expect.poll(frame).toMatchObject({ edges: { top: null }, gutters: [{ width: 2 }, { width: 2 }] })

  const { x, y, width } = (await page.getByRole('slider', { name: '粗细' }).boundingBox())!
  // The knob is 22 px wide, so its middle moves between 11 px from the left end and 11 px from the right end.
  const at = (pixels: number) => ({ x: x + 11 + ((pixels - 1) / 79) * (width - 22), y: y + 20 })
  // A change is saved after a pause. The clock stands still, so that a slow drag is not saved in the middle.
  await page.clock.pauseAt(Date.now() + 60_000)
  await drag(page, at(2), at(20))
  await expect(page.getByText('粗细（20px）')).toBeVisible()
  await page.clock.runFor(400)
  await expect.poll(frame).toMatchObject({ gutters: [{ width: 20 }, { width: 20 }] })
  expect(await sent(service, 'save_page_frame')).toHaveLength(2)

  await service.setNextReply({ file, action: 'save_page_frame', status: 500 })
  await button(page, '#1a1a1a').click()
  await button(page, '#4a90e2').click()
  await page.clock.resume()
  await expect(page.getByText('边框保存失败')).toBeVisible()
  await button(page, '完成').click()
  await button(page, '下一页').click()
  await expect.poll(frame).toMatchObject({ gutters: [{ color: '#4a90e2' }, { color: '#4a90e2' }] })
  expect(await service.get('comicPages.2.frame_json')).toBeNull()

  await button(page, '上一页').click()
  await button(page, '边框').click()
  await expect(button(page, '#4a90e2')).toBeVisible()
  for (const index of [0, 1]) await button(page, '横向分隔线').nth(index).click()
  await expect.poll(frame).toBeNull()
})

test('a speech bubble that is added while the blank page is open appears on the last page', async ({
  page,
  service,
}) => {
  await open(page, service)
  for (const name of ['下一页', '下一页', '新建页', '文字']) await button(page, name).click()
  await addBubbles(page, texts.slice(0, 1))
  await expectText(page, texts[0])
  await expectText(page, '第 3 页')
})

test('texts that are typed into speech bubbles are kept after tapping Back, and after visiting another page', async ({
  page,
  service,
}) => {
  await open(page, service)
  await button(page, '文字').click()
  await addBubbles(page, texts)
  await service.setNextReply({ file, action: 'save_layer', held: true })
  await page.goBack()
  await expectText(page, '保存中…')
  await page.goBack()
  await expect(page.getByText('页面文字图层')).toBeHidden()
  await service.release()
  for (const text of texts) await expect(button(page, text)).toBeVisible()
  await button(page, '下一页').click()
  await expect(button(page, texts[0]!)).toBeHidden()
  await button(page, '上一页').click()
  for (const text of texts) await expect(button(page, text)).toBeVisible()

  const field = page.getByPlaceholder('文字内容')
  await button(page, texts[1]!).click()
  await service.setNextReply({ file, action: 'save_layer', held: true })
  const late = page.waitForResponse(/action=save_layer/)
  const asked = page.waitForRequest(/action=save_layer/)
  await page.getByRole('radio', { name: '椭圆' }).click()
  await asked
  await field.fill('雨停了')
  await service.release()
  await late
  await expect(field).toHaveValue('雨停了')
  await button(page, '← 返回全部图层').click()
  await expect(field).toHaveCount(2)
  expect((await sent(service, 'save_layer')).at(-1)).toMatchObject({ content: '雨停了' })
  // The style is synchronized, so the other bubble becomes oval as well.
  await expect(page.getByRole('radio', { name: '椭圆', checked: true })).toHaveCount(2)
  expect(await sent(service, 'sync_bubble_styles')).toMatchObject([{ shape_type: 'oval' }])
})

test('a speech bubble can be dragged and opened with a tap, and disappears if it was deleted on another phone', async ({
  page,
  service,
}) => {
  await open(page, service)
  await button(page, '文字').click()
  await addBubbles(page, texts.slice(0, 1))
  await button(page, '关闭').click()
  await expect(button(page, '关闭')).toBeHidden()
  const from = await middleOf(button(page, texts[0]!))
  const savingNote = page.getByText('保存中，请稍候…')
  await service.setNextReply({ file, action: 'save_layer', held: true })
  await drag(page, from, { x: from.x + 60, y: from.y + 200 }, true)
  await expect(savingNote).toBeVisible()
  await service.release()
  await expect(savingNote).toBeHidden()
  await expect(page.getByText('气泡详情')).toBeHidden()
  const to = await middleOf(button(page, texts[0]!))
  expect(Math.abs(to.x - from.x - 60) + Math.abs(to.y - from.y - 200)).toBeLessThan(10)
  expect((await sent(service, 'save_layer')).at(-1).position_json).toMatchObject({ width: 30, height: 12 })

  await button(page, texts[0]!).tap()
  await expect(page.getByText('气泡详情')).toBeVisible()

  // The user has deleted the bubble on another phone.
  const { layer_id } = (await sent(service, 'save_layer')).at(-1)
  await service.set(`comicLayers.${layer_id}.project_id`, 0)
  await button(page, '删除').click()
  await button(page, '确定').click()
  await expectText(page, '图层不存在或已被删除')
  await expectText(page, '暂无文字图层')
})

test('speech bubbles on a comic page can be dragged and opened while the text panel is open', async ({
  page,
  service,
}) => {
  const opened = page.getByText('气泡详情')
  const touch = async (name: string) => {
    const { x, y } = await middleOf(button(page, name))
    await page.touchscreen.tap(x, y)
  }
  await open(page, service)
  await button(page, '文字').click()
  await addBubbles(page, texts)
  const from = await middleOf(button(page, texts[0]!))
  await drag(page, from, { x: from.x - 40, y: from.y - 60 }, true)
  await expect.poll(async () => (await middleOf(button(page, texts[0]!))).y).toBeLessThan(from.y - 50)
  await expect(opened).toBeHidden()

  // New bubbles appear side by side, so that each of them can be tapped.
  for (const text of texts) {
    await touch(text)
    await expect(opened).toBeVisible()
    await expect(page.getByPlaceholder('文字内容')).toHaveValue(text)
  }
  await page.touchscreen.tap(350, 150)
  await expect(opened).toBeHidden()
  await touch(texts[0]!)
  await expect(opened).toBeVisible()
})

test('the text of a speech bubble is kept if the service refuses it, or if the login expires while it is typed', async ({
  page,
  service,
}) => {
  await open(page, service)
  await button(page, '文字').click()
  await addBubbles(page, ['血祭'])
  await page.goBack()
  await expect(page.getByText('气泡文本审核未通过')).toBeVisible()
  await button(page, '我知道了').click()
  await page.reload()
  await button(page, '血祭').click()

  await page.getByPlaceholder('文字内容').fill(texts[0]!)
  await expireLogin(page, service)
  await page.goBack()
  await logIn(page)
  await expect(button(page, texts[0]!)).toBeVisible()
  await button(page, '下一页').click()
  await expect
    .poll(async () => (await sent(service, 'save_layer')).at(-1))
    .toMatchObject({ content: texts[0] })
})

test('the text of a speech bubble that could not be saved replaces a newer text only if the user agrees', async ({
  page,
  context,
  service,
}) => {
  await open(page, service)
  const editor = page.url()
  await button(page, '文字').click()
  await addBubbles(page, texts.slice(0, 1))
  await context.setOffline(true)
  await page.goBack()
  await expectText(page, '您的网络遇到问题')
  await page.goto('about:blank')
  await context.setOffline(false)
  // The user has rewritten the text on another phone.
  const id = Object.keys(await service.get('comicLayers')).at(-1)
  await service.set(`comicLayers.${id}.content`, texts[1])
  await page.goto(editor)
  await button(page, '取消').click()
  await expect(button(page, texts[1]!)).toBeVisible()
  expect(await service.get(`comicLayers.${id}.content`)).toBe(texts[1])
})

test('a comic can be published after the page whose text the service has refused was deleted', async ({
  page,
  service,
}) => {
  await open(page, service, 2)
  await button(page, '文字').click()
  await addBubbles(page, ['血祭'])
  await page.goBack()
  await button(page, '我知道了').click()
  await button(page, '页面').click()
  await button(page, '删除第 1 页').click()
  await button(page, '确定').click()
  await expectText(page, '页面已删除')
  await button(page, '收起').click()
  await button(page, '发布').click()
  await page.getByRole('button', { name: '发布为漫画章节' }).click()
  await expectText(page, '自动合成中')
})
