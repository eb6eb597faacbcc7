import type { Page } from '@playwright/test'
import { drag, pinch } from './drag'
import { logIn } from './log-in'
import { button, expireLogin, expect, signIn, test, type Service } from './scene'

const file = 'writing_community.php'
const reel = (page: Page) => page.frameLocator('iframe[title=创作社区]')
const dialog = (page: Page, name: string) => reel(page).getByRole('dialog', { name })

async function openReel(page: Page, service: Service, route = '/writing/manuscripts?post=201') {
  await signIn(page, service)
  await page.goto(`/#/pages/webview/webview?community=${encodeURIComponent(route)}`)
  await expect(button(reel(page), '查看原稿')).toBeVisible()
}

test('a double tap on a vote for a manuscript counts once, and the reader cannot vote again later', async ({
  page,
  service,
}) => {
  await openReel(page, service)
  const [support, rewrite] = ['值得封神', '建议重写'].map((side) => button(reel(page), new RegExp(side)))
  await expect(support).toContainText('43%')
  await rewrite.evaluate((button: HTMLElement) => [button.click(), button.click()])

  const expectJudged = async () => {
    await expect(support).toContainText('38%')
    await expect(rewrite).toContainText('已投 · 62%')
    await expect(support).toBeDisabled()
    await expect(rewrite).toBeDisabled()
  }
  await expectJudged()
  expect(await service.requests(file, 'react')).toHaveLength(1)
  await page.reload()
  await expectJudged()
})

test('after a vote the next manuscript can be voted on while the first one is still reloading', async ({
  page,
  service,
}) => {
  await openReel(page, service, '/writing/manuscripts')
  const support = button(reel(page), /值得封神/)
  await expect(support).toContainText('%')
  await service.setNextReply({ file, action: 'detail', held: true })
  await support.tap()
  await button(reel(page), '下一稿').tap()
  await expect(support).not.toContainText('已投')
  await support.tap()
  await expect(support).toContainText('已投')
})

test('on a small phone, and while two apps share the screen, 查看原稿 stays visible below a long comment of the editor', async ({
  page,
  service,
}) => {
  await page.setViewportSize({ width: 320, height: 568 })
  await service.set('posts.202.judged.editor_note', '人物的处境很动人，把捡到的那一天往后放。'.repeat(20))
  await service.set('posts.202.title', '十三号储物柜里的旱冰鞋，以及那个从来没有学会滑冰的人')
  await openReel(page, service, '/writing/manuscripts?post=202')
  await expect(button(reel(page), '完整评语')).toBeVisible()
  await expect(button(reel(page), '查看原稿')).toBeInViewport({ ratio: 1 })
  await page.setViewportSize({ width: 390, height: 420 })
  await expect(button(reel(page), '查看原稿')).toBeInViewport({ ratio: 1 })
})

test('on a small phone, a short comment of the editor is shown in full, but while two apps share the screen, it leaves room for 查看原稿', async ({
  page,
  service,
}) => {
  await page.setViewportSize({ width: 320, height: 568 })
  const comment = '悬念立住了。请把大楼的名字放到更后面，别急着揭晓它究竟是谁的。'
  await service.set('posts.201.judged.editor_note', comment)
  await openReel(page, service)
  const text = reel(page).getByText(comment)
  expect(await text.evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)).toBe(0)
  await expect(button(reel(page), '查看原稿')).toBeInViewport({ ratio: 1 })
  await page.setViewportSize({ width: 320, height: 420 })
  await expect(button(reel(page), '查看原稿')).toBeInViewport({ ratio: 1 })
})

test.describe('on a small phone with the largest text', () => {
  test.use({ isMobile: true, viewport: { width: 320, height: 568 } })

  test('查看原稿 stays visible below a short comment of the editor', async ({ page, service }) => {
    const comment = '悬念立住了。请把大楼的名字放到更后面，别急着揭晓它究竟是谁的。'
    await service.set('posts.201.judged.editor_note', comment)
    await openReel(page, service)
    // Android's web view enlarges all text in the same way.
    await reel(page)
      .locator('body')
      .evaluate(({ style }) => style.setProperty('-webkit-text-size-adjust', '150%', 'important'))
    await expect(button(reel(page), '查看原稿')).toBeInViewport({ ratio: 1 })
  })
})

test('a title that is too long for the card of a manuscript is shown in full above its text', async ({
  page,
  service,
}) => {
  const title = '十三号储物柜里的旱冰鞋，以及那个从来没有学会滑冰的人，后来去了哪里'
  await service.set('posts.202.title', title)
  await openReel(page, service, '/writing/manuscripts?post=202')
  await button(reel(page), '查看原稿').tap()
  await expect(dialog(page, '原稿正文').getByRole('heading', { name: title })).toBeInViewport({ ratio: 1 })
})

test('a gift is charged once, even if its reply was lost and it is sent again after a restart', async ({
  page,
  service,
}) => {
  await openReel(page, service)
  const before = await service.get('chirpBalances.1.available')
  const sendGift = async () => {
    await button(reel(page), '赠送礼物').tap()
    await button(reel(page), /金笔/).tap()
    await button(reel(page), '赠送 · 30 啾币').tap()
  }
  await service.setNextReply({ file, action: 'gift', lose: true })
  await sendGift()
  await expect(reel(page).getByText('暂未确认礼物是否送达，重试不会重复扣费')).toBeVisible()

  // The reply to the first gift was lost, so the user sends it again. These replies are errors that do not tell
  // whether the first gift has arrived.
  for (const reply of [
    { status: 429, body: { code: 429, msg: '操作太快了' } },
    { status: 403, body: '<h1>请先登录此无线网络</h1>' },
  ]) {
    await page.reload()
    await service.setNextReply({ file, action: 'gift', ...reply })
    await sendGift()
    await expect(reel(page).getByText('暂未确认礼物是否送达，重试不会重复扣费')).toBeVisible()
  }

  const seen = page.waitForResponse(/manuscript_seen/)
  await page.reload()
  await button(reel(page), '赠送礼物').tap()
  await button(reel(page), /金笔/).tap()
  // The login expires below. Wait for the page's own requests first, so that the gift is the first request that fails
  // because of it.
  await expect(reel(page).getByText(`可用啾币 ${before - 30}`)).toBeVisible()
  await seen
  await expireLogin(page, service)
  await button(reel(page), '赠送 · 30 啾币').tap()
  await logIn(page)
  await button(reel(page), '赠送 · 30 啾币').tap()
  await expect(reel(page).getByText('金笔已送出')).toBeVisible()
  expect(await service.get('chirpBalances.1.available')).toBe(before - 30)
})

test('the gift sheet shows the balance after the user had to log in again', async ({ page, service }) => {
  await openReel(page, service)
  await expect(button(reel(page), /值得封神/)).toContainText('%')
  // Wait for the last request that the page sends by itself. The login expires after it, so the gift sheet is the
  // first to send a request with the expired login.
  await expect.poll(() => service.requests(file, 'manuscript_seen')).toHaveLength(1)
  await expireLogin(page, service)
  await button(reel(page), '赠送礼物').tap()
  await logIn(page)
  const available = await service.get('chirpBalances.1.available')
  await expect(reel(page).getByText(`可用啾币 ${available}`)).toBeVisible()
})

test('a reply to a comment appears in its thread, and a typed comment or report survives the closing of its sheet', async ({
  page,
  service,
}) => {
  await openReel(page, service)
  await button(reel(page), /^评论/).tap()
  const comments = dialog(page, '评论')
  const thread = comments.locator('article:has(article)').first()
  const answer = thread.getByRole('article').first()
  const author = (await answer.locator('b').innerText()).split(' ')[0]
  await comments.getByRole('textbox').fill('第三段最好。')
  await answer.getByRole('button', { name: '回复' }).tap()
  await comments.getByRole('textbox').fill('灯还亮着。')
  await service.setNextReply({ file, action: 'reply', lose: true, held: true })
  await comments.getByRole('button', { name: '发送' }).tap()
  await comments.getByRole('button', { name: '取消回复' }).tap()
  await service.release()
  await expect(thread).toContainText('灯还亮着。')
  await expect(thread).toContainText(`回复 ${author}`)
  await expect(comments.getByText('评论已提交')).toBeVisible()
  await comments.getByRole('button', { name: '关闭', exact: true }).tap()
  await expect(comments).toBeHidden()
  await button(reel(page), /^评论/).tap()
  await expect(comments.getByRole('textbox')).toHaveValue('第三段最好。')
  await answer.getByRole('button', { name: '回复' }).tap()
  await expect(comments.getByRole('textbox')).toHaveValue('')

  await answer.getByRole('button', { name: '举报' }).tap()
  const report = dialog(page, '举报')
  await report.getByRole('textbox').fill('抄自别处')
  await expect(report).toBeVisible()
  await page.touchscreen.tap(195, 60)
  await expect(report).toBeHidden()
  await answer.getByRole('button', { name: '举报' }).tap()
  await expect(report.getByRole('textbox')).toHaveValue('抄自别处')
  await report.getByRole('button', { name: '提交举报' }).tap()
  await expect(report).toBeHidden()
  await expect(comments.getByText('举报已提交')).toBeVisible()
})

test('a picture can be zoomed with two fingers, and one that fails to load says so', async ({
  page,
  service,
  context,
}) => {
  await context.route(/post_image.*index=1$/, (route) => route.abort())
  await openReel(page, service)
  await button(reel(page), '放大查看第 1 张配图').tap()
  const picture = reel(page).getByRole('img', { name: '第 1 张配图' })
  const widthOf = async () => Math.round((await picture.boundingBox())!.width)
  await expect(picture).toBeVisible()
  await expect.poll(widthOf).toBe(390)
  await pinch(page, 80, 160)
  await expect.poll(widthOf).toBe(780)
  await pinch(page, 40, 360)
  await expect.poll(widthOf).toBe(1950)
  await expect(button(reel(page), '适应屏幕')).toBeVisible()

  await button(reel(page), '下一张配图').tap()
  await expect(reel(page).getByText('这张图片暂时无法加载')).toBeVisible()
  await expect(button(reel(page), '放大')).toBeHidden()
  await button(reel(page), '下一张配图').tap()
  await expect(reel(page).getByRole('img', { name: '第 3 张配图' })).toBeVisible()
  await page.keyboard.press('ArrowLeft')
  await expect(reel(page).getByText('这张图片暂时无法加载')).toBeVisible()

  // The author removes two of the three pictures. The reader's card was loaded before that and still shows all three.
  // A tap on a removed picture has to open the first one.
  const [first] = await service.get('posts.201.pictures')
  await service.set('posts.201.pictures', [first])
  await button(reel(page), '关闭').tap()
  await button(reel(page), '收藏').tap()
  await expect(button(reel(page), '已收藏')).toBeVisible()
  await button(reel(page), '放大查看第 3 张配图').tap()
  await expect(reel(page).getByRole('img', { name: '第 1 张配图' })).toBeVisible()
})

test('after a quick swipe over a picture, the next tap on a button counts', async ({ page, service }) => {
  await openReel(page, service)
  await button(reel(page), '放大查看第 1 张配图').tap()
  await expect(reel(page).getByRole('img', { name: '第 1 张配图' })).toBeVisible()
  await drag(page, { x: 360, y: 420 }, { x: 20, y: 420 }, true)
  await button(reel(page), '下一张配图').tap()
  await expect(reel(page).getByRole('img', { name: '第 2 张配图' })).toBeVisible()
})

test('if the network fails when a reader votes on a manuscript, the reader sees the reason and can vote again', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file, action: 'detail', drop: true, times: 2 })
  await openReel(page, service, '/writing/manuscripts')
  const reason = reel(page).getByText('网络连接失败')
  await expect(reason).toBeVisible()
  await button(reel(page), '关闭提示').tap()
  await button(reel(page), '值得封神').tap()
  await expect(reason).toBeVisible()
  await button(reel(page), '值得封神').tap()
  await expect(button(reel(page), /值得封神.*已投/)).toBeVisible()
})

test('after a reload, the app tells the service which manuscripts the reader has already seen', async ({
  page,
  service,
}) => {
  await openReel(page, service, '/writing/manuscripts')
  const seen = () => service.requests(file, 'manuscript_seen')
  await expect.poll(seen).toHaveLength(1)
  const id = String((await seen())[0].body.post_id)
  await page.reload()
  await expect(button(reel(page), '查看原稿')).toBeVisible()
  const requests = (await service.requests(file, 'list')).map(({ url }) => new URL(url, 'http://service'))
  const sentHistory = requests.map(({ searchParams }) => [
    searchParams.get('seen'),
    searchParams.get('previous_lead'),
  ])
  expect(sentHistory).toEqual([
    ['', ''],
    [id, id],
  ])
})

test('if the next manuscripts fail to load, swiping loads them again', async ({ page, service }) => {
  const items = [{ kind: 'manuscript', id: 201, title: '退潮以后' }]
  await service.setNextReply({
    file,
    action: 'list',
    body: { code: 200, data: { items, next_cursor: '201' } },
  })
  await service.setNextReply({ file, action: 'list', drop: true })
  await openReel(page, service, '/writing/manuscripts')
  await expect(reel(page).getByText('网络连接失败')).toBeVisible()
  await expect(async () => {
    // Swipes over more than half of the card. A shorter swipe moves to the next card only if it is quick, which it is
    // not on a busy machine.
    await drag(page, { x: 120, y: 520 }, { x: 120, y: 80 }, true)
    await expect(reel(page).getByRole('heading', { name: '退潮以后' })).toBeHidden({ timeout: 500 })
  }).toPass()
})

test('a guest who taps 我的投稿 has to log in first', async ({ page }) => {
  await page.goto('/#/pages/webview/webview?community=/writing/manuscripts')
  await button(reel(page), '我的投稿').tap()
  await logIn(page)
  await button(reel(page), '我的投稿').tap()
  await expect(reel(page).getByRole('listitem').first()).toBeVisible()
})

test('the user can go back and forth through their own manuscripts, and the visible one stays in place while others load', async ({
  page,
  service,
}) => {
  await openReel(page, service, '/writing?kind=manuscript&mine=posts&post=226')
  const expectShown = async (id: number) => {
    const title = await service.get(`posts.${id}.title`)
    await expect(reel(page).getByRole('heading', { level: 2, name: title })).toBeInViewport({ ratio: 1 })
  }
  await expect(button(reel(page), '上一稿')).toBeEnabled()
  await expectShown(226)
  for (const [step, id] of [
    ['上一稿', 223],
    ['上一稿', 220],
    ['下一稿', 223],
  ] as const) {
    await button(reel(page), step).tap()
    await expectShown(id)
  }
})
