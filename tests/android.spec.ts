import { createHash } from 'node:crypto'
import type { Page } from '@playwright/test'
import { logIn } from './log-in'
import { test } from './android'
import { draw } from './picture'
import { button, expect, signIn } from './scene'

// Run these tests one after the other in a single worker, so that the app is built only once.
test.describe.configure({ mode: 'default' })

test('after the first start the user accepts the terms, logs in and leaves the app with Back', async ({
  page,
  phone,
}) => {
  await page.goto('/')
  await button(page, '同意并继续').tap()
  await expect(page.getByRole('article').first()).toBeVisible()
  await page.goto('/#/pages/login/login')
  await logIn(page)
  await expect(page.getByText('登录成功')).toBeVisible()
  await expect(page).toHaveURL(/index\/index$/)
  expect(phone.isAppMinimized).toBe(false)
  await phone.pressBack()
  await expect.poll(() => phone.isAppMinimized).toBe(true)
})

test('the splash screen stays until the first text is visible', async ({ page, phone }) => {
  await page.route('**/first-launch-consent-*.js', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 500))
    await route.fallback()
  })
  await page.goto('/')
  await expect.poll(() => phone.textAfterSplash).toContain('欢迎使用Quillmere')
})

test('a withdrawal is sent only once if the connection breaks', async ({ page, service }) => {
  await signIn(page, service)
  await service.set('bankCards.1.is_verified', true)
  await page.goto('/#/pages/withdraw/withdraw')
  await button(page, '同意并继续').tap()
  await page.getByPlaceholder('请输入提现金额').fill('100')
  await service.setNextReply({ file: 'wallet.php', action: 'create_withdrawal', lose: true })
  await button(page, '确认提现').tap()
  await expect(page.getByText('网络中断，请先查看提现记录，避免重复提现')).toBeVisible()
  expect(await service.requests('wallet.php', 'create_withdrawal')).toHaveLength(1)
})

test('large photos are scaled down before they are uploaded, but long screenshots stay readable', async ({
  page,
  service,
  phone,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/edit-profile/edit-profile')
  await button(page, '同意并继续').tap()
  await page.getByRole('button', { name: /^头像/ }).tap()
  for (const [width, height, shownWidth, shownHeight] of [
    [6000, 4000, 2160, 1440],
    [1080, 9000, 1080, 9000],
  ] as const) {
    phone.photo = await draw(page, { width, height })
    await button(page, '点击选择图片').tap()
    await button(page, '从相册选择').tap()
    const preview = page.getByRole('dialog', { name: '修改头像' }).locator('img')
    await expect(preview).toHaveJSProperty('naturalWidth', shownWidth)
    await expect(preview).toHaveJSProperty('naturalHeight', shownHeight)
    await button(page, '重新选择').tap()
  }
})

test('a long screenshot that is too large to be scaled down on an iPhone is uploaded as it is', async ({
  page,
  service,
  phone,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/edit-profile/edit-profile')
  await button(page, '同意并继续').tap()
  phone.photo = await draw(page, { width: 1640, height: 20_000 })
  await page.evaluate(() => {
    const { toDataURL } = HTMLCanvasElement.prototype
    // On iPhones, a canvas with more than 16 megapixels stays empty.
    HTMLCanvasElement.prototype.toDataURL = function (...options) {
      return this.width * this.height > 4096 ** 2 ? 'data:,' : toDataURL.apply(this, options)
    }
  })
  await page.getByRole('button', { name: /^头像/ }).tap()
  await button(page, '点击选择图片').tap()
  await button(page, '从相册选择').tap()
  const preview = page.getByRole('dialog', { name: '修改头像' }).locator('img')
  await expect(preview).toHaveJSProperty('naturalHeight', 20_000)
})

/** Lets the app wait before it scales a photo down. Resolves with a function that lets it continue. */
async function holdScaling(page: Page) {
  await page.evaluate(() => {
    const decode = window.createImageBitmap
    const isContinued = new Promise((resolve) => addEventListener('continue', resolve, { once: true }))
    window.createImageBitmap = (picture: ImageBitmapSource) => isContinued.then(() => decode(picture))
  })
  return () => page.evaluate(() => dispatchEvent(new Event('continue')))
}

test('a chat message cannot be sent without its photo while this is still being scaled down', async ({
  page,
  service,
  phone,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/chat/chat?id=1')
  await button(page, '同意并继续').tap()
  await page.getByPlaceholder('和他说点什么……').fill('看，这是江边。')
  phone.photo = await draw(page, { width: 2000, height: 2000 })
  const scaleDown = await holdScaling(page)
  await button(page, '更多').tap()
  await button(page, '相册').tap()
  await expect(page.getByText('图片上传中')).toBeVisible()
  await expect(button(page, '发送')).toBeDisabled()
  await scaleDown()
  await expect(page.getByText('图片上传中')).toBeHidden()
  await expect(button(page, '发送')).toBeEnabled()
})

test('a chat message cannot be sent without its photo while the phone is still loading this from the cloud', async ({
  page,
  service,
  phone,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/chat/chat?id=1')
  await button(page, '同意并继续').tap()
  await page.getByPlaceholder('和他说点什么……').fill('看，这是江边。')
  const photo = await draw(page, { width: 400, height: 400 })
  let finishLoading = () => {}
  phone.photo = new Promise((resolve) => (finishLoading = () => resolve(photo)))
  await button(page, '更多').tap()
  await button(page, '相册').tap()
  await expect(button(page, '发送')).toBeDisabled()
  finishLoading()
  await expect(page.getByText('图片上传中')).toBeHidden()
  await expect(button(page, '发送')).toBeEnabled()
})

test('a post cannot be published while its photos are still being scaled down', async ({
  page,
  service,
  phone,
}) => {
  await signIn(page, service)
  const route = encodeURIComponent('/writing?kind=discussion&compose=1')
  await page.goto(`/#/pages/webview/webview?community=${route}`)
  await button(page, '同意并继续').tap()
  const community = page.frameLocator('iframe[title=创作社区]:visible')
  phone.photo = await draw(page, { width: 2000, height: 2000 })
  const scaleDown = await holdScaling(page)
  await button(community, '添加图片').tap()
  await button(community, '从相册选择').tap()
  const publish = button(community, '发布话题')
  await expect(publish).toBeDisabled()
  await scaleDown()
  await expect(button(community, '编辑封面图片')).toBeVisible()
  await expect(publish).toBeEnabled()
})

test('if the storage is too full for an update, all pages of the installed version still open', async ({
  page,
  service,
  phone,
}) => {
  // The update consists of hundreds of files, which are unpacked one by one.
  test.slow()
  await signIn(page, service)
  phone.download = phone.packResources()
  const md5 = createHash('md5').update(phone.download).digest('hex')
  await service.set('release.has_update', true)
  await service.set('release.md5', md5)
  await page.goto('/')
  await button(page, '同意并继续').tap()
  const restarted = page.waitForEvent('load')
  await button(page, '立即更新').tap()
  await restarted

  phone.isStorageFull = true
  await button(page, '立即更新').tap()
  await expect(page.getByRole('alert')).toHaveText('存储空间不足，请清理后重试')
  await button(page, '稍后更新').tap()
  await page.goto('/#/pages/my-favorites/my-favorites')
  await expect(page.getByRole('heading', { name: '我的收藏' })).toBeVisible()
})
