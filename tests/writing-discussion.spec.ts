import type { Page } from '@playwright/test'
import { logIn } from './log-in'
import { draw } from './picture'
import { expect, numeric, signIn, test } from './scene'

const file = 'writing_community.php'
const community = (page: Page) => page.frameLocator('iframe[title=创作社区]:visible')
const button = (page: Page, name: string | RegExp) =>
  community(page).getByRole('button', { name, exact: true })
const answers = (page: Page) => community(page).getByRole('list', { name: '回答' }).getByRole('listitem')
const shownAnswer = (page: Page) => community(page).getByRole('article', { name: '回答正文' })
const comments = (page: Page) => community(page).getByRole('dialog', { name: '评论' })

const open = (page: Page, route: string) =>
  page.goto(`/#/pages/webview/webview?community=${encodeURIComponent(route)}`)

test('tapping a message about a comment shows this comment', async ({ page, service }) => {
  await signIn(page, service)
  const said = Object.values<any>(await service.get('postReplies')).filter(
    ({ answer_id }) => answer_id === 502,
  )
  const { id: reply_id, body } = said.at(-1)
  await service.set('notifications.99', {
    ...(await service.get('notifications.48')),
    id: 99,
    type: 'reply',
    target_type: 'writing_discussion',
    target_id: 3,
    content: '有人回复了你的评论',
    extra_data: { answer_id: 502, reply_id },
  })
  // A small screen, on which the comment is only visible after scrolling.
  await page.setViewportSize({ width: 390, height: 560 })
  await page.goto('/#/pages/message-center/message-center')
  await page.getByText('有人回复了你的评论').tap()
  await expect(comments(page).getByText(body).last()).toBeInViewport({ ratio: 1 })
  await page.goBack()
  await expect(comments(page)).toBeHidden()
  await expect(shownAnswer(page)).toContainText('把它写成天气')
  await page.goBack()
  await expect(page.getByText('有人回复了你的评论')).toBeVisible()
})

test('a user who has posted an answer with two photos can step through all answers, and Back returns to the topic', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page, '/writing?kind=discussion&post=10')
  const count = Number(await service.get('posts.10.reply_count'))
  await community(page).getByRole('radio', { name: '最新' }).tap()
  await button(page, '写回答').tap()
  const buffer = await draw(page, { width: 40, height: 40, type: 'image/png' })
  const photos = ['a.png', 'b.png'].map((name) => ({ name, mimeType: 'image/png', buffer }))
  await community(page).locator('input[type=file]').setInputFiles(photos)
  await button(page, '预览').tap()
  await button(page, '发布回答').tap()
  await expect(shownAnswer(page).getByRole('img', { name: /^配图/ })).toHaveCount(2)
  await expect(shownAnswer(page)).toContainText('沈听澜')

  // The new answer has no likes yet, so it is the last one.
  await expect(button(page, '下一条')).toBeDisabled()
  await button(page, '上一条').tap()
  await expect(shownAnswer(page)).not.toContainText('沈听澜')
  await button(page, '下一条').tap()
  await expect(shownAnswer(page)).toContainText('沈听澜')
  await page.goBack()
  await expect(community(page).getByRole('heading', { name: `${count + 1} 个回答` })).toBeVisible()
  await expect(answers(page).first()).toContainText('沈听澜')
})

test('liking a topic or an answer does not move the list of answers', async ({ page, service }) => {
  await signIn(page, service)
  await open(page, '/writing?kind=discussion&post=4')
  const like = button(page, /好问题|已点赞/)
  const before = Number((await like.innerText()).replace(/\D/g, ''))
  await answers(page).last().scrollIntoViewIfNeeded()
  await expect.poll(() => answers(page).count()).toBeGreaterThan(12)
  const answer = answers(page).nth(13)
  await answer.scrollIntoViewIfNeeded()

  await service.setNextReply({ file, action: 'react', lose: true })
  await like.evaluate((button: HTMLElement) => [button.click(), button.click()])
  await expect(like).toHaveText(`已点赞 ${before + 1}`)
  await expect(like).toBeEnabled()
  await expect(community(page).getByText(/网络连接失败/)).toBeHidden()
  await expect(answer).toBeInViewport()
  expect(await service.requests(file, 'react')).toHaveLength(1)

  const text = await answer.innerText()
  const likes = Number(/(\d+) 赞同/.exec(text)![1])
  await answer.getByRole('button').tap()
  await button(page, /^赞同/).tap()
  await expect(button(page, /^已赞同/)).toHaveText(`已赞同 ${likes + 1}`)
  await button(page, '全部回答').tap()
  await expect(answer).toContainText(`${likes + 1} 赞同`)
  await expect(answer).toBeInViewport()
  await page.goBack()
  await expect(page.locator('iframe[title=创作社区]')).toBeHidden()
})

test('a comment survives a tap outside, is limited to 500 characters, and appears once even if the reply was lost', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page, '/writing?kind=discussion&post=3&answer=502')
  await button(page, /条评论$/).tap()
  const first = comments(page).getByRole('article').first()
  await first.getByRole('button', { name: '回复' }).first().tap()
  const text = comments(page).getByRole('textbox')
  await text.fill('🐉'.repeat(501))
  await expect(comments(page).getByText('最多 500 字 · 501 / 500')).toBeVisible()
  await expect(button(page, '发送')).toBeDisabled()
  await text.fill('写一次看见它的人。')
  await page.touchscreen.tap(195, 30)
  await expect(comments(page)).toBeHidden()
  await button(page, /条评论$/).tap()
  await expect(text).toHaveValue('写一次看见它的人。')
  // The part of a small phone's screen that is left above the keyboard.
  await page.setViewportSize({ width: 375, height: 407 })
  await expect(button(page, '发送')).toBeInViewport({ ratio: 1 })

  await service.setNextReply({ file, action: 'reply', lose: true })
  await button(page, '发送').tap()
  await expect(comments(page).getByText('评论已发送')).toBeVisible()
  await expect(first.getByRole('article').filter({ hasText: '写一次看见它的人。' })).toHaveCount(1)
  await expect(comments(page).getByRole('heading')).toHaveText('评论')
  await expect(text).toBeHidden()
})

test('an unfinished comment is still there after a reload and after closing the comments, until the user cancels it', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page, '/writing?kind=discussion&post=3&answer=502')
  await button(page, /条评论$/).tap()
  await button(page, '写评论').tap()
  const text = comments(page).getByRole('textbox')
  await text.fill('写一次看见它的人。')
  await page.reload()
  await button(page, /条评论$/).tap()
  await expect(text).toBeHidden()
  await button(page, '关闭评论').tap()
  await button(page, /条评论$/).tap()
  await button(page, '写评论').tap()
  await expect(text).toHaveValue('写一次看见它的人。')
  await button(page, '关闭评论').tap()
  await button(page, /条评论$/).tap()
  await expect(text).toHaveValue('写一次看见它的人。')
  await button(page, '取消').tap()
  await button(page, '写评论').tap()
  await expect(text).toHaveValue('')
})

test('a muted user sees why they cannot comment', async ({ page, service }) => {
  await signIn(page, service)
  await service.set('restrictions.1.comment', { reason: '连续发布广告', expires_at: '2999-01-01 08:00:00' })
  await open(page, '/writing?kind=discussion&post=3&answer=502')
  await button(page, /条评论$/).tap()
  const why = '暂时无法发表评论或回复。原因：连续发布广告。解禁时间：2999-01-01 08:00（北京时间）'
  await expect(comments(page).getByText(why)).toBeVisible()
  await button(page, '写评论').tap()
  await comments(page).getByRole('textbox').fill('还有吗？')
  await expect(comments(page).getByText(why)).toBeVisible()
  await expect(button(page, '发送')).toBeDisabled()
})

test('a guest who signs in to like an answer returns to this answer', async ({ page }) => {
  await open(page, '/writing?kind=discussion&post=3&answer=502')
  await button(page, /^赞同/).tap()
  await expect(community(page).getByText('请先登录后再操作')).toBeVisible()
  await community(page).getByRole('link', { name: '去登录' }).tap()
  await logIn(page)
  await expect(shownAnswer(page)).toContainText('把它写成天气')
  // This user had already liked the answer before.
  await expect(button(page, /^已赞同/)).toBeVisible()
})

test('a link to a deleted answer offers to open its topic', async ({ page, service }) => {
  await signIn(page, service)
  await open(page, '/writing?kind=discussion&post=10&answer=99999')
  await expect(community(page).getByText('回答不存在或已删除')).toBeVisible()
  await button(page, '查看原文').tap()
  await expect(answers(page).first()).toBeVisible()
  await page.goBack()
  await expect(page.locator('iframe[title=创作社区]')).toBeHidden()
})

test('a topic that failed to load or was deleted shows the reason, and a topic can be reported', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.setNextReply({ file, action: 'discussion_topic', drop: true })
  await open(page, '/writing?kind=discussion&post=10')
  await expect(community(page).getByText('网络连接失败')).toBeVisible()
  const nothing = { code: 200, data: { topic: null, items: [] } }
  await service.setNextReply({ file, action: 'discussion_topic', status: 200, body: nothing })
  await button(page, '重试').tap()
  await expect(community(page).getByText('没有找到这个话题')).toBeVisible()
  await button(page, '重试').tap()
  await expect(answers(page).first()).toBeVisible()

  await button(page, '更多操作').tap()
  await button(page, '举报话题').tap()
  const report = community(page).getByRole('dialog', { name: '举报话题' })
  await report.getByRole('textbox').fill('与写作无关')
  await report.getByRole('button', { name: '提交举报' }).tap()
  await expect(community(page).getByText('举报已提交')).toBeVisible()
  expect((await service.requests(file, 'report'))[0].body).toEqual({
    post_id: numeric(10),
    reply_id: 0,
    text: '与写作无关',
  })

  await service.set('posts.10', undefined)
  await button(page, /^好问题/).tap()
  await expect(community(page).getByText('内容不存在或已删除')).toBeVisible()
  await answers(page).first().getByRole('button').tap()
  await expect(button(page, '查看原文')).toBeVisible()
  await expect(button(page, '重试')).toHaveCount(0)
})
