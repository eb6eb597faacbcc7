import { expect, signIn, test } from './scene'

for (const [address, shown, signedIn] of [
  ['/novel/12/', '#/pages/novel-detail/novel-detail?id=12', true],
  ['/#/novel/12/', '#/pages/novel-detail/novel-detail?id=12', true],
  ['/vip?x=1', '#/pages/vip/vip', true],
  ['/ranklist', '#/pages/login/login'],
  ['/#/writing/help', '#/pages/login/login'],
  ['/#javascript:alert(1)', '#/pages/index/index'],
  ['/#/pages/none/none', '#/pages/index/index'],
  ['/#/search?keyword=100%', '#/pages/search/search?keyword=100%25'],
] as const)
  test(`the app opened with ${address} shows ${shown}`, async ({ page, service, baseURL }) => {
    if (signedIn) await signIn(page, service)
    await page.goto(address)
    await expect(page).toHaveURL(`${baseURL}/${shown}`)
    await page.reload()
    await expect(page).toHaveURL(`${baseURL}/${shown}`)
  })

test('a page of the website opens inside the app, knows the user and can close itself', async ({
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

test('the user agreement opens without a login, and Back returns to what was typed', async ({ page }) => {
  await page.goto('/#/pages/login/login')
  await page.getByPlaceholder('请输入用户名或手机号').fill('青山')
  await page.getByText('《用户隐私协议》').click()
  await expect(page.frameLocator('iframe').getByText('一、我们收集的信息')).toBeVisible()
  await page.goBack()
  await expect(page.getByPlaceholder('请输入用户名或手机号')).toHaveValue('青山')
})

test('only the web is shown inside the app', async ({ page }) => {
  await page.goto(`/#/pages/webview/webview?url=${encodeURIComponent('javascript:alert(1)')}`)
  await expect(page.getByText('链接无法打开')).toBeVisible()
  await expect(page.locator('iframe')).toHaveCount(0)
})

test('a page that may refuse to be shown in a frame can be opened in the browser', async ({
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

for (const where of ['a browser', 'a phone'])
  test(`a page of the service that does not come can be asked for again in ${where}`, async ({
    page,
    service,
    baseURL,
  }) => {
    // Phones run it in every frame.
    if (where === 'a phone') await page.addInitScript({ path: 'public/static/hosted-page.js' })
    const failure = page.getByText('页面加载失败，请检查网络')
    for (const fault of [{ drop: true }, { status: 502, body: '<html>Bad Gateway</html>' }]) {
      await service.next({ file: 'rank.html', ...fault })
      await page.goto('about:blank')
      await page.goto(`/#/pages/webview/webview?url=${encodeURIComponent(`${baseURL}/rank.html`)}`)
      await expect(failure).toBeVisible()
    }
    await page.getByRole('button', { name: '重试' }).click()
    await expect(page.frameLocator('iframe').getByText('/rank.html')).toBeVisible()
    await expect(failure).toBeHidden()
  })
