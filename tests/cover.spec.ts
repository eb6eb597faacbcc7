import type { Page } from '@playwright/test'
import { answerDialog, goToIdea, goToInfo, openDrawer, titleField } from './creation'
import { drag, middleOf } from './drag'
import { draw } from './picture'
import { button, expect, signIn, test } from './scene'

/**
 * Enlarges a JPEG to `size` bytes, to test the size limit of 5 MB. The added segments describe the colours of the
 * picture, because the app removes metadata before it checks the size.
 */
function filledTo(size: number, jpeg: Buffer) {
  const missing = size - jpeg.length
  const count = Math.ceil(missing / 60_000)
  const fillings = Array.from({ length: count }, (_, place) => {
    const [from, to] = [place, place + 1].map((part) => Math.floor((missing * part) / count))
    const filling = Buffer.alloc(to! - from!)
    filling.writeUInt16BE(0xffee)
    filling.writeUInt16BE(filling.length - 2, 2)
    // An `Adobe` segment with a 1 at this position says that the colours are stored as YCbCr, as in most photos.
    filling.write('Adobe', 4)
    filling[15] = 1
    return filling
  })
  return Buffer.concat([jpeg.subarray(0, 2), ...fillings, jpeg.subarray(2)])
}

/**
 * Turns a picture into a photo as a phone stores it when held upright: rotated, with a note that it has to be turned
 * back.
 */
function withRotationNote(jpeg: Buffer) {
  const note = Buffer.from('ffe100224578696600004d4d002a00000008000101120003000000010006000000000000', 'hex')
  return Buffer.concat([jpeg.subarray(0, 2), note, jpeg.subarray(2)])
}

async function pick(page: Page, buffer: Buffer) {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('radio', { name: '上传图片' }).tap()
  await (await chooser).setFiles({ name: 'picture', mimeType: 'image/jpeg', buffer })
}

/** The colours of the first and the last pixel of the finished cover, from 0 to 1, rounded to steps of 0.05. */
const endsOfCover = (page: Page) =>
  page.getByAltText('封面').evaluate(async (image: HTMLImageElement) => {
    await image.decode()
    const { naturalWidth: width, naturalHeight: height } = image
    const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!
    context.drawImage(image, 0, 0)
    return [0, 1].map((end) => {
      const { data } = context.getImageData(end * (width - 1), end * (height - 1), 1, 1)
      return [...data.slice(0, 3)].map((value) => Math.round((value / 255) * 20) / 20)
    })
  })

test.beforeEach(async ({ page, service }) => {
  // Drawing, cropping and reading pictures with many megapixels takes time.
  test.slow()
  await signIn(page, service)
  await openDrawer(page)
  await goToInfo(page)
  await titleField(page).fill('归舟')
  await page.getByPlaceholder('请输入您的笔名').fill('江心月')
  await button(page, '下一步').tap()
})

test('the user crops a picture by dragging its corners, and files that are too large or are not pictures are refused', async ({
  page,
  service,
}) => {
  const picture = await draw(page, { width: 1200, height: 1600 })
  // Start to wait for the message before picking the file. Sending the large file to the browser takes the test so
  // long that the message may have disappeared by then.
  const warning = page.waitForFunction(() => document.body.textContent!.includes('图片大小不能超过5MB'))
  await pick(page, filledTo(5_242_881, picture))
  await warning
  await pick(page, Buffer.from('no picture'))
  await expect(page.getByText('图片加载失败')).toBeVisible()

  // The selection first reaches from 0.25 to 0.75 of the picture's width and height. The test drags a corner by `by`,
  // which is also a share of the width and height. The selection then reaches from the first to the second number in
  // `cut`.
  for (const { finger, corner, by, cut } of [
    { finger: false, corner: 'br', by: 0.15, cut: [0.25, 0.9] },
    { finger: true, corner: 'tl', by: -2, cut: [0, 1] },
  ]) {
    await pick(page, filledTo(5_242_880, picture))
    const cropper = page.getByRole('dialog', { name: '裁剪封面' })
    await button(page, '确认使用').hover({ trial: true })
    const handle = (await cropper.locator(`[data-corner=${corner}]`).boundingBox())!
    const { width, height } = (await cropper.locator('img').boundingBox())!
    const from = { x: handle.x + handle.width / 2, y: handle.y + handle.height / 2 }
    await drag(page, from, { x: from.x + width * by, y: from.y + height * by }, finger)

    await service.setNextReply({ file: 'generate_cover.php', drop: true })
    await button(page, '确认使用').tap()
    await expect(page.getByText('上传失败')).toBeVisible()
    await button(page, '确认使用').tap()
    expect(await endsOfCover(page)).toEqual(cut.map((share) => [share, share, 1]))
    const [sent] = (await service.requests('generate_cover.php')).reverse()
    expect(sent!.body.cover).toMatchObject({ type: 'image/jpeg', width: 600, height: 800 })
    await button(page, '返回修改').tap()
  }
})

test('pictures of any shape, size and rotation fill the whole cover', async ({ page }) => {
  for (const [picture, first, last] of [
    [await draw(page, { width: 4000, height: 100 }), [0.5, 0, 1], [0.5, 1, 1]],
    [await draw(page, { width: 60, height: 3000 }), [0, 0.5, 1], [1, 0.5, 1]],
    [await draw(page, { width: 8000, height: 5000 }), [0.25, 0, 1], [0.75, 1, 1]],
    [await draw(page, { width: 600, height: 800, type: 'image/png', clear: true }), [1, 1, 1], [1, 1, 1]],
  ] as const) {
    await pick(page, picture)
    await button(page, '确认使用').tap()
    expect(await endsOfCover(page)).toEqual([first, last])
    await button(page, '返回修改').tap()
  }

  await pick(page, withRotationNote(await draw(page, { width: 1600, height: 1200 })))
  await button(page, '确认使用').hover({ trial: true })
  const photo = page.getByRole('dialog', { name: '裁剪封面' }).locator('img')
  await drag(page, await middleOf(photo), { x: 0, y: 0 })
  await button(page, '确认使用').tap()
  // The upper left part of the upright photo.
  expect(await endsOfCover(page)).toEqual([
    [0, 1, 1],
    [0.5, 0.5, 1],
  ])
})

test('a phone that has too little memory to decode a large photo at full size still shows the whole cover', async ({
  page,
}) => {
  await page.evaluate(() => {
    const decode = window.createImageBitmap
    window.createImageBitmap = async (picture: ImageBitmapSource) => {
      const { width } = await decode(picture)
      return decode(picture, { resizeWidth: width / 2 })
    }
  })
  await pick(page, await draw(page, { width: 8000, height: 5000 }))
  await button(page, '确认使用').tap()
  expect(await endsOfCover(page)).toEqual([
    [0.25, 0, 1],
    [0.75, 1, 1],
  ])
})

test('closing the wizard for a new novel while the price of an AI cover is loading cancels the cover', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file: 'writing_legacy_quote.php', held: true })
  await button(page, '开始生成精美封面').tap()
  await answerDialog(page, '确认生成')
  await expect(page.getByText('AI正在精心绘制中...')).toBeVisible()
  await button(page, '关闭').tap()
  await answerDialog(page, '已填写的内容不会保留', '关闭')
  const price = page.waitForResponse(/writing_legacy_quote/)
  await service.release()
  await (await price).finished()
  // The price of the AI cover has arrived after the user closed the wizard. The app must not ask whether the user
  // accepts this price: the dialog would block the next tap.
  await page.getByRole('button', { name: '新建' }).first().tap()
  await goToIdea(page)
  expect(await service.requests('generate_cover.php')).toEqual([])
})

test('covers made by AI, by the system and by the user are all kept, and removing a paid one needs a confirmation', async ({
  page,
  service,
}) => {
  const cover = page.getByRole('dialog').getByAltText('封面')
  const source = (name: string) => page.getByRole('radio', { name })
  await button(page, '开始生成精美封面').tap()
  await answerDialog(page, '确认生成')
  await answerDialog(page, 'AI绘制封面', '确认生成')
  const paid = await cover.getAttribute('src')
  await button(page, '返回修改').tap()

  await source('系统封面').tap()
  await expect(button(page, '确认使用此封面')).toBeHidden()
  await button(page, '生成系统封面').tap()
  await expect(cover).toBeVisible()
  await expect(cover).not.toHaveAttribute('src', paid!)
  await button(page, '返回修改').tap()
  await pick(page, await draw(page, { width: 600, height: 800 }))
  await button(page, '确认使用').tap()
  await expect(page.getByText('上传成功')).toBeVisible()
  await button(page, '返回修改').tap()

  // The phone closes the app, and the user opens it again.
  await page.goto('about:blank')
  await openDrawer(page)
  await source('AI智能生成').tap()
  await button(page, '移除封面').tap()
  await answerDialog(page, '移除后无法找回', '取消')
  await button(page, '确认使用此封面').tap()
  await expect(cover).toHaveAttribute('src', paid!)
  await button(page, '完成创建').tap()
  await expect(page.getByText('已创建完成')).toBeVisible()
  const [created] = await service.requests('novel.php', 'create')
  expect(paid).toContain(created!.body.cover_image)
})

test('after the title of a new novel was changed, its system cover (系统封面) has to be generated again', async ({
  page,
}) => {
  const cover = page.getByRole('dialog').getByAltText('封面')
  await page.getByRole('radio', { name: '系统封面' }).tap()
  await button(page, '生成系统封面').tap()
  const oldCover = await cover.getAttribute('src')
  await button(page, '返回修改').tap()
  await button(page, '上一步').tap()
  await titleField(page).fill('远舟')
  await button(page, '下一步').tap()
  await expect(page.getByRole('radio', { name: '系统封面' })).toBeChecked()
  await expect(button(page, '确认使用此封面')).toBeHidden()
  await button(page, '生成系统封面').tap()
  await expect(cover).not.toHaveAttribute('src', oldCover!)
})
