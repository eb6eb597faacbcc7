import type { Locator, Page, Route } from '@playwright/test'
import { freezeAnimations } from './animations'
import { logIn } from './log-in'
import { expireLogin, expect, signIn, test } from './scene'

const community = (page: Page) => page.frameLocator('iframe[title=创作社区]:visible')
const address = (route: string) => `/#/pages/webview/webview?community=${encodeURIComponent(route)}`
const myQuestions = address('/writing?kind=discussion&mine=qa')

for (const way of ['the arrow', "the browser's Back"])
  test(`a post in 我的问答 can be opened and left with ${way}, five times in a row`, async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    await page.goto('about:blank')
    await page.goto('/#/pages/profile/profile')
    const frame = community(page)
    const back = () =>
      way === 'the arrow'
        ? frame.getByRole('button', { name: '返回' }).last().tap()
        : page.evaluate(() => history.back())

    for (let round = 0; round < 5; round++) {
      await page.getByRole('link', { name: '我的问答' }).tap()
      await expect(frame.getByRole('tab')).toHaveText(['创作圈', '求助广场'])
      await frame.getByRole('tab', { name: '求助广场' }).tap()
      await frame
        .getByRole('button', { name: /我的求助/ })
        .first()
        .tap()
      await expect(frame.getByRole('tab', { name: '求助广场' })).toBeHidden()
      await back()
      await expect(frame.getByRole('tab', { name: '求助广场', selected: true })).toBeVisible()
      await expect(frame.getByRole('listitem').first()).toBeVisible()
      await back()
      await expect(page).toHaveURL(/profile$/)
      await expect(page.getByRole('link', { name: '我的问答' })).toBeVisible()
    }
  })

test('each post that is tapped in the feed opens in the writing community, which was loaded in advance', async ({
  page,
  service,
}) => {
  const posts = [
    { kind: 'manuscript', id: 201, title: '退潮以后' },
    { kind: 'discussion', id: 1, title: '你们会为配角单独写小传吗？' },
  ]
  await service.set('homePins', posts)
  await signIn(page, service)
  await page.goto('/')
  const frame = page.locator('iframe[title=创作社区]')
  for (const { title } of [...posts, ...posts]) {
    await frame.waitFor({ state: 'attached' })
    await expect(frame).toBeHidden()
    await page.locator('article').getByRole('button', { name: title }).first().tap()
    await expect(community(page).getByText(title).first()).toBeVisible()
    await page.evaluate(() => history.back())
  }
})

test('a post that appears while its page is still opening can be scrolled', async ({ page, service }) => {
  const title = '你们会为配角单独写小传吗？'
  await service.set('homePins', [{ kind: 'discussion', id: 1, title }])
  await signIn(page, service)
  await page.goto('/')
  await page.locator('iframe[title=创作社区]').waitFor({ state: 'attached' })
  // Holds the page's animation at its start until the post has been drawn.
  await page.evaluate(() =>
    document.addEventListener('animationstart', ({ target }) =>
      (target as Element).getAnimations().forEach((animation) => animation.pause()),
    ),
  )
  await page.locator('article').getByRole('button', { name: title }).first().tap()
  await page.waitForFunction(() => frames[0]!.document.body.innerText.includes('查看更多回答'))
  await page.evaluate(async () => {
    const drawn = () => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)))
    await drawn()
    document.getAnimations().forEach((animation) => animation.finish())
    await drawn()
  })
  await page.mouse.move(195, 500)
  await page.mouse.wheel(0, 800)
  await expect(community(page).getByRole('heading', { name: title })).not.toBeInViewport()
})

test('if the community could not be loaded in advance, it loads when a post is opened', async ({
  page,
  service,
  context,
}) => {
  await service.set('homePins', [{ kind: 'discussion', id: 1, title: '你们会为配角单独写小传吗？' }])
  await signIn(page, service)
  await context.route('**/hybrid/**', (route) => route.abort('internetdisconnected'))
  const failed = page.waitForEvent('requestfailed', (request) => request.url().includes('/hybrid/'))
  await page.goto('/')
  await failed
  await expect(page.locator('iframe[title=创作社区]')).toBeHidden()
  await context.unroute('**/hybrid/**')
  await page.locator('article').getByRole('button', { name: '你们会为配角单独写小传吗？' }).first().tap()
  await expect(community(page).getByRole('heading', { name: '你们会为配角单独写小传吗？' })).toBeVisible()
})

test('a guest who signs in to start a topic returns to the composer', async ({ page }) => {
  await page.goto(address('/writing?kind=discussion&compose=1'))
  const prompt = community(page).getByText('登录后即可发起话题')
  await expect(prompt).toBeVisible()
  await community(page).getByRole('button', { name: '去登录' }).tap()
  await logIn(page)
  await expect(page).toHaveURL(/webview\?community=/)
  await expect(prompt).toBeHidden()
  await expect(community(page).getByRole('textbox', { name: '话题标题' })).toBeVisible()
})

test.describe("loading the user's own posts", () => {
  const rows = (page: Page) => community(page).getByRole('listitem')

  for (const [what, reply, reason] of [
    ['the connection fails', { drop: true }, '网络连接失败'],
    ['the service replies with an error page', { status: 200, body: '<h1>Bad Gateway</h1>' }, '网络连接失败'],
    [
      'the service does not offer the community yet',
      { status: 404, body: '<h1>Not Found</h1>' },
      '创作社区服务暂未开放',
    ],
    [
      'the service refuses to list them',
      { status: 500, body: { code: 500, msg: '记录正在整理' } },
      '记录正在整理',
    ],
  ] as const)
    test(`if ${what}, the page says "${reason}", and a retry loads the posts`, async ({ page, service }) => {
      await signIn(page, service)
      await service.setNextReply({ file: 'writing_community.php', action: 'list', ...reply })
      await page.goto(myQuestions)
      await expect(community(page).getByText(reason, { exact: true })).toBeVisible()
      await community(page).getByRole('button', { name: '重试', exact: true }).tap()
      await expect(rows(page).first()).toBeVisible()
    })

  test('an expired login opens the login page, and the posts load after signing in', async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    await page.goto(myQuestions)
    await rows(page).first().waitFor()
    await expireLogin(page, service)
    await community(page).getByRole('tab', { name: '求助广场' }).tap()
    await expect(page.getByText('登录已过期，请重新登录')).toBeVisible()
    await logIn(page)
    await expect(community(page).getByRole('tab', { name: '求助广场', selected: true })).toBeVisible()
    await expect(rows(page).first()).toBeVisible()
  })
})

for (const [way, answer] of [
  ['cannot be reached', (route: Route) => route.abort()],
  [
    'never finishes loading',
    (route: Route) =>
      route.request().url().endsWith('.js') ||
      route.fulfill({ contentType: 'text/html', body: '<script src="never.js"></script>' }),
  ],
] as const)
  test(`if the writing community ${way}, the user can load it again`, async ({ page, service, context }) => {
    await signIn(page, service)
    await page.clock.install()
    await context.route('**/hybrid/**', answer)
    await page.goto(myQuestions, { waitUntil: 'commit' })
    await expect(page.getByRole('button', { name: '返回' })).toBeVisible()
    await page.clock.fastForward(20_000)
    const retry = page.getByRole('button', { name: '重试' })
    await expect(retry).toBeVisible()
    await context.unroute('**/hybrid/**')
    await retry.tap()
    await expect(community(page).getByRole('listitem').first()).toBeVisible()
  })

test('if the page of a request for help fails to load, Back returns to the list of requests', async ({
  page,
  service,
  context,
}) => {
  await signIn(page, service)
  await context.route(/help-detail.*js/, (route) => route.abort())
  await page.goto(address('/writing/help'))
  const request = community(page).getByRole('listitem').first().getByRole('button')
  await request.tap()
  await community(page).getByRole('button', { name: '返回' }).last().tap()
  await expect(request).toBeVisible()
})

test('from a manuscript the user can open its author and another post, and go back step by step', async ({
  page,
}) => {
  await page.goto(address('/writing/manuscripts?post=201'))
  const title = community(page).getByRole('heading', { name: '退潮以后' })
  await expect(title).toBeVisible()
  await community(page).getByRole('button', { name: '查看 阿迟 的主页' }).first().tap()
  await expect(page).toHaveURL(/user-profile\?id=6&tab=community$/)
  await page.locator('[data-page*=user-profile]').getByRole('listitem').first().getByRole('button').tap()
  await expect(page).toHaveURL(/webview\?community=/)
  await expect(community(page).getByRole('button', { name: '返回' })).toBeVisible()
  await page.evaluate(() => history.back())
  await expect(page).toHaveURL(/user-profile/)
  await page.evaluate(() => history.back())
  await expect(title).toBeVisible()
})

test('a slow double tap on the back arrow closes only one page', async ({ page, service }) => {
  async function tapTwice(arrow: Locator, beneath: string) {
    const { x, y } = (await arrow.boundingBox())!
    await page.touchscreen.tap(x + 15, y + 15)
    await page.waitForFunction((path) => {
      const frame = document.querySelector(`[data-page*="${path}"]`)!
      return frame.checkVisibility() && getComputedStyle(frame).pointerEvents === 'auto'
    }, beneath)
    await page.touchscreen.tap(x + 15, y + 15)
  }
  await signIn(page, service)
  await freezeAnimations(page)
  await page.goto('about:blank')
  await page.goto('/')
  await page.getByRole('button', { name: '创作圈', exact: true }).tap()
  await page.getByRole('button', { name: /^征稿机会/ }).tap()
  await community(page).getByRole('button', { name: '搜索征稿' }).tap()
  await expect(page).toHaveURL(/search\?type=calls$/)
  await tapTwice(page.getByRole('button', { name: '返回' }), 'webview')
  await tapTwice(community(page).getByRole('button', { name: '返回' }), 'index/index')
  await page.evaluate(() => history.back())
  await expect(page).toHaveURL('about:blank')
})
