import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { button, expect, signIn, test, type Service } from './scene'

const sheet = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true })
const notice = (page: Page, text: string) => page.getByRole('dialog').filter({ hasText: text })

async function open(page: Page) {
  await page.goto('/#/pages/chat/chat?id=1')
  await expect(page.getByPlaceholder('和他说点什么……')).toBeVisible()
}

async function openPanel(page: Page, name: string) {
  await button(page, '更多').tap()
  await button(page, name).tap()
}

/** The bubble of the user's last message. */
const bubble = (page: Page) => page.getByRole('article').filter({ hasText: '在想什么？' }).locator('.bubble')

const wallpaper = (page: Page) => page.locator('.wallpaper i')

test.beforeEach(({ page, service }) => signIn(page, service))

test('a colour that is typed while the settings are being saved is stored completely', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file: 'chat.php', action: 'update_session_ui', held: true })
  await open(page)
  await button(page, '聊天设置').tap()
  const side = sheet(page, '聊天设置').getByRole('region', { name: '用户气泡' })
  await side.getByLabel('颜色').pressSequentially('#3A4256')
  await expect(bubble(page)).toHaveCSS('background-color', 'rgba(58, 66, 86, 0.78)')
  await service.release()
  await expect(page.getByText('设置已保存')).toBeVisible()
  await page.reload()
  await expect(bubble(page)).toHaveCSS('background-color', 'rgba(58, 66, 86, 0.78)')

  await service.setNextReply({
    file: 'chat.php',
    action: 'update_session_ui',
    body: { code: 500, msg: '繁忙' },
  })
  await button(page, '聊天设置').tap()
  await button(side, '#1A1D26').first().tap()
  await expect(page.getByText('繁忙')).toBeVisible()
  await expect(bubble(page)).toHaveCSS('background-color', 'rgba(26, 29, 38, 0.78)')
})

test('a tap on a slider of the chat settings saves them once', async ({ page, service }) => {
  await open(page)
  await button(page, '聊天设置').tap()
  const slider = sheet(page, '聊天设置').getByRole('slider', { name: '壁纸模糊' })
  const saves = () => service.requests('chat.php', 'update_session_ui')
  await slider.tap()
  await expect(page.getByText('设置已保存')).toBeVisible()
  expect(await saves()).toHaveLength(1)
  // Screen readers and keyboards change the value without a tap.
  await slider.press('End')
  await expect.poll(saves).toHaveLength(2)
})

test('a new chat wallpaper resets blur and colours, but not the font size', async ({ page, service }) => {
  await open(page)
  const plain = await bubble(page).evaluate((element) => getComputedStyle(element).fontSize)
  await button(page, '聊天设置').tap()
  const settings = sheet(page, '聊天设置')
  await button(settings, '放大').dblclick()
  await expect(settings.getByText('120%')).toBeVisible()
  await settings.getByRole('slider', { name: '壁纸模糊' }).tap()
  await button(settings, '#FF4D6D').first().tap()
  await expect(wallpaper(page)).toHaveCSS('filter', /blur\(\d+px\)/)
  await expect(wallpaper(page)).toHaveCSS('transform', 'matrix(1.08, 0, 0, 1.08, 0, 0)')
  await expect(bubble(page)).toHaveCSS('background-color', 'rgba(255, 77, 109, 0.78)')
  await button(settings, '关闭').tap()

  await openPanel(page, '切换壁纸')
  const choices = sheet(page, '选择壁纸')
  // If the user taps two wallpapers quickly, the last one is saved.
  await service.setNextReply({ file: 'chat.php', action: 'update_wallpaper', held: true })
  await button(choices, '无人的戏台').tap()
  await expect.poll(() => service.requests('chat.php', 'update_wallpaper')).toHaveLength(1)
  await button(choices, '借来的伞').tap()
  await service.release()
  await expect(choices).toBeHidden()
  const name = encodeURIComponent('沈渡·101.svg')
  for (const visit of ['now', 'later']) {
    if (visit === 'later') await page.reload()
    await expect(wallpaper(page)).toHaveCSS('background-image', new RegExp(name))
    await expect(wallpaper(page)).toHaveCSS('filter', 'blur(0px) brightness(1)')
    await expect(bubble(page)).not.toHaveCSS('background-color', 'rgba(255, 77, 109, 0.78)')
    await expect(bubble(page)).not.toHaveCSS('font-size', plain)
  }
})

test('each tab of the wallpaper panel lists its own pictures', async ({ page, service }) => {
  await open(page)
  await openPanel(page, '切换壁纸')
  const choices = sheet(page, '选择壁纸')
  const pictures = choices.getByRole('listitem')
  await expect(pictures).not.toHaveCount(1)
  await expect(pictures.first()).toContainText('当前立绘')
  await expect(choices.locator(`img[src*="/portrait/${encodeURIComponent('沈渡')}.svg"]`)).toHaveCount(1)
  // This picture is on a page of the album that is only loaded when the user taps 加载更多.
  await choices.getByPlaceholder('搜索名称...').fill('风筝上的字·2')
  const more = button(choices, '加载更多')
  await expect(more.or(pictures)).toBeVisible()
  while (await more.isVisible()) {
    const loaded = page.waitForResponse(/album_list/)
    await more.tap()
    await loaded
    await expect(more.or(pictures)).toBeVisible()
  }
  await expect(pictures).toHaveText(['风筝上的字·2'])
  await choices.getByPlaceholder('搜索名称...').fill('')

  await service.setNextReply({ file: 'gugu_play.php', action: 'album_list', held: true })
  await page.reload()
  await openPanel(page, '切换壁纸')
  const late = page.waitForResponse(/album_list/)
  await choices.getByRole('tab', { name: '动态' }).tap()
  await expect(pictures.first()).toContainText('今天渡口没有客人')
  await expect(choices.getByText('没有更多了')).toBeVisible()
  const moments = await pictures.allTextContents()
  await service.release()
  await late
  await expect(pictures).toHaveText(moments)
})

async function tick(page: Page, places: number[]) {
  const panel = sheet(page, '导出记录')
  for (const place of places) await panel.getByRole('checkbox').nth(place).tap()
  return panel
}

async function saveLongImage(page: Page, service: Service) {
  await service.set('chats.1.no_deduct_tip', 1)
  await open(page)
  await openPanel(page, '导出记录')
  const panel = await tick(page, [2, 0, 1])
  await panel.getByRole('tab', { name: '长图' }).tap()
  const saved = page.waitForEvent('download')
  await button(panel, '导出').dblclick()
  const file = await saved
  expect(file.suggestedFilename()).toMatch(/^聊天记录_\d{8}\.png$/)
  await button(notice(page, '已保存到相册'), '我知道了').tap()
  await expect(page.getByText('导出成功，已保存到相册')).toBeVisible()
  await expect(panel).toBeHidden()
  const picture = await readFile(await file.path())
  return { width: picture.readUInt32BE(16), height: picture.readUInt32BE(20) }
}

test('selected messages are exported as one long picture', async ({ page, service }) => {
  const { width, height } = await saveLongImage(page, service)
  expect(width).toBe(750)
  expect(height).toBeGreaterThan(600)
  expect(await service.requests('chat.php', 'export_chat')).toHaveLength(0)
})

test('the service draws the picture of a whole chat if the phone cannot', async ({ page, service }) => {
  await page.addInitScript(() => {
    HTMLCanvasElement.prototype.toBlob = HTMLCanvasElement.prototype.toDataURL = () => {
      throw new Error('no picture')
    }
  })
  expect(await saveLongImage(page, service)).toEqual({ width: 750, height: 360 })
  const [request, ...others] = await service.requests('chat.php', 'export_chat')
  expect(others).toHaveLength(0)
  expect(request!.body).toMatchObject({
    export_type: 'image',
    background_url: expect.stringContaining('/portrait/'),
  })
})

test('selected messages are copied as text, and stay selected if that fails', async ({ page }) => {
  await page.addInitScript(() => {
    const taken: string[] = []
    const clipboard = {
      writeText: async (text: string) => {
        if (!taken.push(text) || taken.length === 1) throw new Error('refused')
      },
    }
    Object.defineProperty(navigator, 'clipboard', { value: clipboard })
    Object.assign(window, { taken })
  })
  await open(page)
  await openPanel(page, '导出记录')
  const panel = sheet(page, '导出记录')
  await button(panel, '导出').tap()
  await button(notice(page, '请选择要导出的消息'), '我知道了').tap()
  await button(panel, '全选').tap()
  await expect(panel.getByText('已选 20 条')).toBeVisible()
  await button(panel, '取消全选').tap()
  await tick(page, [1, 0])
  await button(panel, '导出').tap()
  await button(notice(page, '导出失败，请重试'), '我知道了').tap()
  await expect(panel.getByText('已选 2 条')).toBeVisible()
  await button(panel, '导出').tap()
  await expect(page.getByText('导出成功')).toBeVisible()
  await expect(panel).toBeHidden()
  expect(await page.evaluate(() => (window as any).taken[1].split('\n').length)).toBe(2)
})

test('when an export of messages is finished, a panel that the user has opened meanwhile stays open', async ({
  page,
  service,
  context,
}) => {
  await context.grantPermissions(['clipboard-write'])
  const settings = sheet(page, '聊天设置')
  await service.setNextReply({ file: 'chat.php', action: 'export_chat', held: true })
  await open(page)
  await openPanel(page, '导出记录')
  const panel = await tick(page, [0])
  await button(panel, '导出').tap()
  await button(panel, '取消').tap()
  await button(page, '聊天设置').tap()
  await expect(settings).toBeVisible()
  await service.release()
  await expect(page.getByText('导出成功')).toBeVisible()
  await button(settings, '关闭').tap()
})
