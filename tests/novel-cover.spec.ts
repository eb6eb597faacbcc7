import type { Page } from '@playwright/test'
import { answerDialog } from './creation'
import { draw } from './picture'
import { button, expect, timeoutAfterSuccess, signIn, test, type Service } from './scene'

const editor = (page: Page) => page.getByRole('dialog', { name: '修改封面' })
const header = (page: Page) => page.locator('header img')
const sentCovers = async (service: Service) =>
  (await service.requests('novel.php', 'update_cover')).map(({ body }) => body.cover_image)

async function openEditor(page: Page) {
  await button(page, '修改封面').tap()
  await expect(editor(page)).toBeVisible()
}

test.beforeEach(async ({ page, service }) => {
  await signIn(page, service)
  await page.goto('/#/pages/novels/novels')
  await page.goto('/#/pages/novel-detail/novel-detail?id=1')
  await openEditor(page)
})

test('a cropped picture can still be saved as the cover after a server error and a reload', async ({
  page,
  service,
}) => {
  const oldCover = await header(page).getAttribute('src')
  await editor(page).getByRole('radio', { name: '上传图片' }).tap()
  await expect(button(page, '请先选择图片')).toBeDisabled()
  const buffer = await draw(page, { width: 1200, height: 1600 })
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('点击更换图片').tap()
  await (await chooser).setFiles({ name: 'picture', mimeType: 'image/jpeg', buffer })
  const cropper = page.getByRole('dialog', { name: '裁剪封面' })
  await cropper.getByRole('button', { name: '确认使用' }).tap()
  await expect(cropper).toBeHidden()

  await service.setNextReply({ file: 'novel.php', action: 'update_cover', status: 500, body: {} })
  await button(page, '确认使用').tap()
  await answerDialog(page, '服务器错误: 500', '确定')
  await page.reload()
  await openEditor(page)
  await button(page, '确认使用').tap()
  await expect(page.getByText('封面修改成功')).toBeVisible()
  await expect(header(page)).not.toHaveAttribute('src', oldCover!)
  const jpeg = expect.objectContaining({ type: 'image/jpeg', width: 600, height: 800 })
  expect(await sentCovers(service)).toEqual([jpeg, jpeg])
})

test('a new cover that failed to load appears after a tap on 重新加载', async ({ page }) => {
  let areImagesBlocked = true
  await page.route('**', (route) =>
    areImagesBlocked && route.request().resourceType() === 'image' ? route.abort() : route.fallback(),
  )
  await editor(page).getByRole('radio', { name: '系统封面' }).tap()
  await button(page, '开始生成').tap()
  const again = editor(page).getByRole('button', { name: '重新加载' })
  await expect(again).toBeVisible()
  areImagesBlocked = false
  await again.tap()
  const picture = editor(page).getByAltText('封面')
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0)
})

test('after the title of a novel was changed, its system cover (系统封面) has to be generated again', async ({
  page,
  service,
}) => {
  const systemCover = editor(page).getByRole('radio', { name: '系统封面' })
  await systemCover.tap()
  await button(page, '开始生成').tap()
  await expect(button(page, '确认使用')).toBeVisible()
  await page.reload()
  await openEditor(page)
  await expect(button(page, '确认使用')).toBeVisible()
  await service.set('novels.1.title', '远舟')
  await page.reload()
  await openEditor(page)
  await systemCover.tap()
  await expect(button(page, '开始生成')).toBeVisible()
})

test('a paid cover that arrives after the user has left the page can still be saved later', async ({
  page,
  service,
}) => {
  const start = async () => {
    await button(page, '开始生成').tap()
    await answerDialog(page, '智能生成封面将消耗10000字包，确定继续吗？', '确定')
  }
  await start()
  await answerDialog(page, 'AI绘制封面', '取消')
  await answerDialog(page, '已取消生成', '确定')

  await service.setNextReply({ file: 'generate_cover.php', held: true })
  await start()
  await answerDialog(page, 'AI绘制封面', '确认生成')
  await expect(button(page, '生成中...')).toBeDisabled()
  await editor(page).getByRole('button', { name: '取消' }).tap()
  await expect(editor(page)).toBeHidden()
  await page.goBack()
  await expect(page.getByText('创作中心').first()).toBeVisible()
  const drawn = page.waitForResponse(/generate_cover/)
  await service.release()
  await (await drawn).finished()
  await page.goto('/#/pages/novel-detail/novel-detail?id=1')
  await openEditor(page)
  const cover = editor(page).getByAltText('封面')
  await expect(cover).toBeVisible()
  const paid = await cover.getAttribute('src')

  const refusal = { code: 400, msg: '封面包含敏感内容' }
  await service.setNextReply({ file: 'novel.php', action: 'update_cover', body: refusal })
  await button(page, '确认使用').tap()
  await answerDialog(page, refusal.msg, '确定')
  await expect(cover).toHaveAttribute('src', paid!)
  await button(page, '确认使用').tap()
  await expect(page.getByText('封面修改成功')).toBeVisible()
  await expect(header(page)).toHaveAttribute('src', paid!)
  expect(await sentCovers(service)).toEqual([paid, paid])

  await openEditor(page)
  await expect(button(page, '开始生成')).toBeVisible()
  expect(await service.requests('generate_cover.php')).toHaveLength(1)
})

test('if the reply with a paid cover was lost, the user is warned before paying again, even after a reload', async ({
  page,
  service,
}) => {
  const credits = () => service.get('users.1.word_count')
  const balance = await credits()
  await service.setNextReply({ file: 'generate_cover.php', ...timeoutAfterSuccess })
  await button(page, '开始生成').tap()
  await answerDialog(page, '智能生成封面将消耗10000字包，确定继续吗？', '确定')
  await answerDialog(page, 'AI绘制封面', '确认生成')
  await answerDialog(page, '没有收到答复，内容可能仍在生成，费用也可能已经扣除', '我知道了')

  await page.reload()
  await openEditor(page)
  await button(page, '开始生成').tap()
  await answerDialog(page, '上次没有收到结果', '再等等')
  await expect(page.getByRole('dialog')).toHaveCount(1)
  expect(await credits()).toBe(balance - 10_000)

  // The result of the AI cover is still missing. A free system cover does not change that: the app still warns the
  // user before they pay for another AI cover.
  await editor(page).getByRole('radio', { name: '系统封面' }).tap()
  await button(page, '开始生成').tap()
  await expect(editor(page).getByAltText('封面')).toBeVisible()
  await editor(page).getByRole('radio', { name: '智能生成' }).tap()
  await button(page, '开始生成').tap()
  await answerDialog(page, '上次没有收到结果', '再等等')

  await page.clock.setSystemTime(Date.now() + 31 * 60_000)
  await button(page, '开始生成').tap()
  await answerDialog(page, '智能生成封面将消耗10000字包，确定继续吗？', '取消')
})

test('a user who has tried a system cover (系统封面) and an uploaded picture can return to the cover drawn by AI without paying again', async ({
  page,
  service,
}) => {
  const cover = editor(page).getByAltText('封面')
  const source = (name: string) => editor(page).getByRole('radio', { name })
  await button(page, '开始生成').tap()
  await answerDialog(page, '智能生成封面将消耗10000字包，确定继续吗？', '确定')
  await answerDialog(page, 'AI绘制封面', '确认生成')
  const paid = await cover.getAttribute('src')

  await source('系统封面').tap()
  await button(page, '开始生成').tap()
  await expect(cover).toBeVisible()
  await source('上传图片').tap()
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('点击更换图片').tap()
  const buffer = await draw(page, { width: 600, height: 800 })
  await (await chooser).setFiles({ name: 'picture', mimeType: 'image/jpeg', buffer })
  await page.getByRole('dialog', { name: '裁剪封面' }).getByRole('button', { name: '确认使用' }).tap()
  await expect(cover).toHaveAttribute('src', /^data:/)

  await source('智能生成').tap()
  await expect(cover).toHaveAttribute('src', paid!)
  await button(page, '重新生成').tap()
  await answerDialog(page, '并替换已生成的封面', '取消')
  await button(page, '确认使用').tap()
  await expect(header(page)).toHaveAttribute('src', paid!)
  expect(await sentCovers(service)).toEqual([paid])
})
