import type { Page } from '@playwright/test'
import { freezeAnimations } from './animations'
import { button, expect, signIn, test } from './scene'

/** Presses Back in the browser, not a button of the app. */
const back = (page: Page) => page.evaluate(() => history.back())
const username = (page: Page) => page.getByPlaceholder('请输入用户名或手机号')

async function openLogin(page: Page) {
  await page.goto('about:blank')
  await page.goto('/')
  await page.getByText('创作中心', { exact: true }).tap()
  await expect(username(page)).toBeVisible()
}

test('Back closes the dialog, then the pages one by one, and leaves the app from a tab', async ({ page }) => {
  await openLogin(page)
  await username(page).fill('渡口的守灯人')
  await button(page, '登录').tap()
  await expect(page.getByRole('dialog')).toBeVisible()
  await back(page)
  await expect(page.getByRole('dialog')).toBeHidden()

  await button(page, '注册').tap()
  await expect(page).toHaveURL(/register\/register$/)
  await back(page)
  await expect(page).toHaveURL(/login\/login$/)
  await expect(username(page)).toHaveValue('渡口的守灯人')

  await back(page)
  await expect(page).toHaveURL(/index\/index$/)
  await back(page)
  await expect(page).toHaveURL('about:blank')
})

test('after a double tap on a picture on a slow phone, Back closes the picture, and then the page', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/index/index')
  await page.goto('/#/pages/moment-detail/moment-detail?id=1')
  // The code that shows pictures arrives only after the second tap.
  let load = () => {}
  const isLoaded = new Promise<void>((resolve) => (load = resolve))
  await page.route(/picture-preview.*js$/, (route) => isLoaded.then(() => route.continue()))
  const picture = button(page, '查看图片')
  await picture.tap()
  await picture.tap()
  load()
  await expect(page.getByRole('dialog')).toBeVisible()
  await back(page)
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(picture).toBeFocused()
  await back(page)
  await expect(page).toHaveURL(/index\/index$/)
})

test('a slow double tap on 查看全部 opens the list, but not the entry that appears under the finger', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await freezeAnimations(page)
  await page.goto('/#/pages/world-detail/world-detail?id=1')
  const { x, y } = (await page.getByText('查看全部').first().boundingBox())!
  await page.touchscreen.tap(x + 20, y + 8)
  await page.waitForFunction(
    ([x, y]) =>
      location.hash.includes('world-stories') &&
      [...document.querySelectorAll('[data-page*=world-stories] li button')].some((row) => {
        const { left, right, top, bottom } = row.getBoundingClientRect()
        return left < x! && x! < right && top < y! && y! < bottom
      }),
    [x + 20, y + 8],
  )
  await page.touchscreen.tap(x + 20, y + 8)
  await back(page)
  await expect(page).toHaveURL(/world-detail\?id=1$/)
})

test('a double tap on the back arrow closes one page, and a third tap closes the next', async ({ page }) => {
  await page.goto('/#/pages/user-profile/user-profile?id=2')
  await page.getByRole('button', { name: /^\d+\s*粉丝$/ }).tap()
  await page.getByRole('button', { name: /听风的人/ }).tap()
  await expect(page).toHaveURL(/id=22$/)
  const { x, y, width, height } = (await page.locator('[aria-label=返回]:visible').boundingBox())!
  const place = [x + width / 2, y + height / 2] as const
  // Waits until the back arrow of the page `path` is under the finger.
  const arrowOf = (path: string) =>
    page.waitForFunction(
      ([path, x, y]) =>
        document.elementFromPoint(x, y)?.closest(`[data-page*=${path}] [aria-label=返回]`) &&
        location.hash.includes(path),
      [path, ...place] as const,
    )
  await page.touchscreen.tap(...place)
  await arrowOf('user-follows')
  await page.touchscreen.tap(...place)
  await arrowOf('user-follows')
  await page.touchscreen.tap(...place)
  await expect(page).toHaveURL(/user-profile\?id=2$/)
})

test('pressing Back twice quickly closes two pages', async ({ page }) => {
  await openLogin(page)
  await button(page, '注册').tap()
  await expect(page).toHaveURL(/register\/register$/)
  await page.evaluate(async () => {
    history.back()
    await new Promise((resolve) => setTimeout(resolve, 80))
    history.back()
  })
  await expect(page).toHaveURL(/index\/index$/)
})

test('after a reload, Back opens the home tab, and then leaves the app', async ({ page, baseURL }) => {
  await openLogin(page)
  await page.reload()
  await expect(username(page)).toBeVisible()
  await back(page)
  await expect(page).toHaveURL(`${baseURL}/#/pages/index/index`)
  await expect(username(page)).toBeHidden()
  await back(page)
  await expect(page).toHaveURL('about:blank')
})

test('Back closes a dialog on the first page that was opened, and the page stays open', async ({ page }) => {
  await page.goto('/#/pages/login/login')
  await button(page, '登录').tap()
  await expect(page.getByRole('dialog')).toBeVisible()
  await back(page)
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(username(page)).toBeVisible()
})

test('an address typed into the browser opens its page, and an unknown anchor changes nothing', async ({
  page,
  baseURL,
}) => {
  await openLogin(page)
  await page.evaluate(() => (location.hash = '#note'))
  await expect(page).toHaveURL(/login\/login$/)
  await expect(username(page)).toBeVisible()
  await page.evaluate(() => (location.hash = '#/pages/register/register?invite=1%262'))
  await expect(page).toHaveURL(/register\/register\?invite=1%262$/)
  await expect(username(page)).toBeHidden()
  await back(page)
  await expect(page).toHaveURL(`${baseURL}/#/pages/index/index`)
})

test('if the address in the browser is changed twice in a row, the second page opens, and Back leads to the home tab', async ({
  page,
  baseURL,
}) => {
  await openLogin(page)
  await page.evaluate(() => {
    location.hash = '#/pages/profile/profile'
    location.hash = '#/pages/register/register'
  })
  await expect(button(page, '注册')).toBeVisible()
  await expect(page).toHaveURL(/register\/register$/)
  await back(page)
  await expect(page).toHaveURL(`${baseURL}/#/pages/index/index`)
})

test('if the user enters the current address again, the page stays open', async ({ page }) => {
  await openLogin(page)
  await username(page).fill('渡口的守灯人')
  const browser = await page.context().newCDPSession(page)
  const enterAgain = () => browser.send('Page.navigate', { url: page.url(), transitionType: 'address_bar' })
  await enterAgain()
  await enterAgain()
  await expect(username(page)).toHaveValue('渡口的守灯人')
  await expect(page).toHaveURL(/login\/login$/)
  await back(page)
  await expect(page).toHaveURL(/index\/index$/)
  await enterAgain()
  await expect(page.getByText('创作中心', { exact: true })).toBeVisible()
  await back(page)
  await expect(page).toHaveURL('about:blank')
})

test('in a new tab, one press of Back leads from the home tab to the first entry, even after typed addresses', async ({
  page,
  context,
}) => {
  await page.goto('/')
  const opened = context.waitForEvent('page')
  await page.evaluate(() => void open('/#/pages/login/login', '_blank', 'noopener'))
  const tab = await opened
  await expect(username(tab)).toBeVisible()
  for (const path of ['register/register', 'index/index']) {
    await tab.evaluate((path) => (location.hash = `#/pages/${path}`), path)
    await expect(
      tab.getByText(path === 'index/index' ? '创作中心' : '注册', { exact: true }).last(),
    ).toBeVisible()
  }
  await back(tab)
  const browser = await context.newCDPSession(tab)
  const entryIndex = async () => (await browser.send('Page.getNavigationHistory')).currentIndex
  await expect.poll(entryIndex).toBe(0)
  await expect(tab).toHaveURL(/index\/index$/)
})
