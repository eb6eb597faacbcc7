import type { Page } from '@playwright/test'
import { expect, numeric, signIn, test } from './scene'

for (const [name, address, shown, signedIn] of [
  ['a link to a novel opens the novel', '/novel/12/', '#/pages/novel-detail/novel-detail?id=12', true],
  [
    'a link to a novel opens the novel, even if its path comes after a #',
    '/#/novel/12/',
    '#/pages/novel-detail/novel-detail?id=12',
    true,
  ],
  [
    'a link to 福利中心 opens that page without the unknown data in the link',
    '/vip?x=1',
    '#/pages/vip/vip',
    true,
  ],
  ['a link to the rankings opens the login page for a guest', '/ranklist', '#/pages/login/login'],
  [
    'guests can open a link to a post of the community',
    '/#/writing/manuscripts?post=201',
    '#/pages/webview/webview?community=%2Fwriting%2Fmanuscripts%3Fpost%3D201',
  ],
  [
    'a link with a script instead of a page opens the home page',
    '/#javascript:alert(1)',
    '#/pages/index/index',
  ],
  ['a link to a page that does not exist opens the home page', '/#/pages/none/none', '#/pages/index/index'],
  [
    'a link to the search opens it, even if the search text contains a percent sign',
    '/#/search?keyword=100%',
    '#/pages/search/search?keyword=100%25',
  ],
  [
    'an invitation link opens the registration with the invitation code',
    '/#/register?invite=QM0001',
    '#/pages/register/register?invite=QM0001',
  ],
] as const)
  test(name, async ({ page, service, baseURL }) => {
    if (signedIn) await signIn(page, service)
    await page.goto(address)
    await expect(page).toHaveURL(`${baseURL}/${shown}`)
    await page.reload()
    await expect(page).toHaveURL(`${baseURL}/${shown}`)
  })

test('a visit to an article that somebody has shared for the daily task counts for that user', async ({
  page,
  service,
}) => {
  await page.goto('/#/article/4?share=QM0001')
  const visits = () => service.requests('index.php', 'record_share_visit')
  await expect.poll(visits).toMatchObject([{ body: { article_id: numeric(4), share_code: 'QM0001' } }])
})

test('a page of the website opens inside the app, shows the name of the user and can close itself', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/ranklist')
  const website = page.frameLocator('iframe')
  await expect(website.getByText('/ranklist')).toBeVisible()
  await expect(website.getByText('沈听澜')).toBeVisible()
  await expect.poll(() => service.requests('ranklist')).toHaveLength(2)
  await website.getByRole('button', { name: '关闭' }).click()
  await expect(page).toHaveURL(/#\/pages\/index\/index$/)
  await expect(page.locator('iframe')).toHaveCount(0)
})

test('guests can read the privacy agreement, and Back returns to the login form as they left it', async ({
  page,
}) => {
  await page.goto('/#/pages/login/login')
  await page.getByPlaceholder('请输入用户名或手机号').fill('青山')
  await page.getByText('《用户隐私协议》').click()
  await expect(page.frameLocator('iframe').getByText('一、我们收集的信息')).toBeVisible()
  await page.goBack()
  await expect(page.getByPlaceholder('请输入用户名或手机号')).toHaveValue('青山')
})

test('a link that runs a script is not opened', async ({ page }) => {
  await page.goto(`/#/pages/webview/webview?url=${encodeURIComponent('javascript:alert(1)')}`)
  await expect(page.getByText('链接无法打开')).toBeVisible()
  await expect(page.locator('iframe')).toHaveCount(0)
})

test('a web page that does not appear inside the app can be opened in the browser', async ({
  page,
  context,
}) => {
  await context.route('https://elsewhere.example/**', (route) =>
    route.fulfill({ contentType: 'text/html', headers: { 'X-Frame-Options': 'DENY' }, body: 'x' }),
  )
  await page.goto(`/#/pages/webview/webview?url=${encodeURIComponent('https://elsewhere.example/a?b=1')}`)
  const opened = context.waitForEvent('page')
  await page.getByText('页面没有显示？在浏览器中打开').click()
  await expect(await opened).toHaveURL('https://elsewhere.example/a?b=1')
})

for (const where of ['a browser', 'the phone app'])
  test(`in ${where}, a web page that failed to load inside the app can be loaded again with 重试 (retry)`, async ({
    page,
    service,
    baseURL,
  }) => {
    // The phone apps run this script in every web page.
    if (where === 'the phone app') await page.addInitScript({ path: 'public/static/hosted-page.js' })
    const failure = page.getByText('页面加载失败，请检查网络')
    for (const fault of [{ drop: true }, { status: 502, body: '<html>Bad Gateway</html>' }]) {
      await service.setNextReply({ file: 'rank.html', ...fault })
      await page.goto('about:blank')
      await page.goto(`/#/pages/webview/webview?url=${encodeURIComponent(`${baseURL}/rank.html`)}`)
      await expect(failure).toBeVisible()
    }
    await page.getByRole('button', { name: '重试' }).click()
    await expect(page.frameLocator('iframe').getByText('/rank.html')).toBeVisible()
    await expect(failure).toBeHidden()
  })

/**
 * Opens a web page of the service inside the app. As on a phone, the page has another origin than the app, so it
 * cannot read the app's `localStorage`.
 */
async function openOnPhone(page: Page, baseURL = '') {
  const siteOrigin = baseURL.replace('http:', 'https:')
  await page.addInitScript({ path: 'public/static/hosted-page.js' })
  const body = `<!doctype html><meta charset="utf-8"><p id="user">未登录</p>
    <a href="https://elsewhere.example/login">下一页</a>
    <script>if (localStorage.token) user.textContent = JSON.parse(localStorage.user).username</script>`
  await page
    .context()
    .route(`${siteOrigin}/**`, (route) => route.fulfill({ contentType: 'text/html; charset=utf-8', body }))
  await page
    .context()
    .route('https://elsewhere.example/**', (route) =>
      route.fulfill({ contentType: 'text/html; charset=utf-8', body: '<p>请重新登录</p>' }),
    )
  await page.goto('about:blank')
  await page.goto(`/#/pages/webview/webview?url=${encodeURIComponent(`${siteOrigin}/rank.html`)}`)
  return { site: page.frameLocator('iframe'), siteOrigin }
}

test('after a logout, web pages of the service show the user as logged out', async ({
  page,
  service,
  baseURL,
}) => {
  await signIn(page, service)
  const { site, siteOrigin } = await openOnPhone(page, baseURL)
  await expect(site.getByText('沈听澜')).toBeVisible()

  await service.setNextReply({ file: 'index.php', action: 'logout', drop: true })
  await page.goto('about:blank')
  await page.goto('/#/pages/profile/profile')
  await page.getByRole('button', { name: '退出登录' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('已成功退出登录')).toBeVisible()

  await openOnPhone(page, baseURL)
  await expect(site.getByText('未登录')).toBeVisible()
  const frame = page.frames().find((frame) => frame.url().startsWith(siteOrigin))!
  expect(await frame.evaluate(() => ['token', 'user'].filter((key) => key in localStorage))).toEqual([])
})

for (const [where, named] of [
  ['a phone', 'elsewhere.example'],
  ['a browser', '其他网站'],
] as const)
  test(`in ${where}, the header says that a link has opened another website, and Back leaves that site`, async ({
    page,
    context,
    baseURL,
  }) => {
    const host = page.getByText(named)
    if (where === 'a phone') await openOnPhone(page, baseURL)
    else {
      await context.route('https://elsewhere.example/**', (route) =>
        route.fulfill({
          contentType: 'text/html; charset=utf-8',
          body: `<p>请重新登录</p><script>parent.postMessage('{"type":"ready"}', '*')</script>`,
        }),
      )
      await context.route('**/rank.html?*', (route) =>
        route.fulfill({
          contentType: 'text/html; charset=utf-8',
          body: '<a href="https://elsewhere.example/">下一页</a>',
        }),
      )
      await page.goto('/')
      await page.goto(`/#/pages/webview/webview?url=${encodeURIComponent(`${baseURL}/rank.html`)}`)
    }
    const site = page.frameLocator('iframe')
    await expect(host).toBeHidden()
    await site.getByText('下一页').click()
    await expect(site.getByText('请重新登录')).toBeVisible()
    await expect(host).toBeVisible()
    await page.getByRole('button', { name: '返回' }).click()
    await expect(site.getByText('请重新登录')).toBeHidden()
  })

test('a page with a data: address is not shown under the name of the previous site', async ({
  page,
  baseURL,
}) => {
  const { site, siteOrigin } = await openOnPhone(page, baseURL)
  await site.getByText('下一页').click()
  await expect(page.getByText('elsewhere.example')).toBeVisible()
  const frame = page.frames().find((frame) => frame.parentFrame() && !frame.url().startsWith(siteOrigin))!
  await frame.evaluate(() => {
    const script = `parent.postMessage({ data: { type: 'arrived' } }, '*')`
    location.href = `data:text/html,<script>${script}</script>`
  })
  await expect(page.getByText('其他网站')).toBeVisible()
})
