import type { Page } from '@playwright/test'
import { button, expect, timeoutAfterSuccess, signIn, test } from './scene'

const sheet = (page: Page, title: string) => page.getByRole('dialog', { name: title })
const open = (page: Page, query = 'id=1') => page.goto(`/#/pages/article-detail/article-detail?${query}`)
const renameUser = (page: Page, values: object) =>
  page.evaluate((values) => {
    localStorage.user = JSON.stringify({ ...JSON.parse(localStorage.user), ...values })
  }, values)

test('an article shows its pictures and tags, but scripts and frames in its text do not run', async ({
  page,
  service,
}) => {
  const dot = 'data:image/gif;base64,R0lGODlhAQABAIAAAP8AAP8AACwAAAAAAQABAAACAkQBADs='
  await service.set(
    'articles.1.content',
    `<p>渡口</p><img src="uploads/drawn/60x60/landscape/a.svg" style="height: 900px;\nwidth: 900px"><img src="${dot}" style="height: 90px; max-width: 100%"><img src="x:y" onerror="ran = 1">
    <a href="javascript:ran = 2">危险</a><a href="/article/2">下一篇</a><iframe src="/uploads/frame"></iframe>
    <div style="position: fixed; inset: 0; --u: url(/uploads/hidden); background: var(--u, url(/uploads/other))">灯</div>`,
  )
  await service.set('articles.1.category', '#写作#新手# ')
  await open(page)
  const pictures = page.locator('article').filter({ hasText: '渡口' }).locator('.outside-text img')
  await expect(pictures).toHaveCount(2)
  for (const picture of await pictures.all())
    await expect.poll(() => picture.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBeGreaterThan(0)
  const { width, height } = (await pictures.first().boundingBox())!
  expect(height).toBeCloseTo(width, 0)
  expect((await pictures.last().boundingBox())!.height).toBe(90)
  await expect(button(page, '写作')).toBeVisible()
  await expect(button(page, '新手')).toBeVisible()
  await page.getByText('危险').click()
  expect(await page.evaluate(() => 'ran' in window)).toBe(false)
  for (const file of ['frame', 'hidden', 'other']) expect(await service.requests(file)).toHaveLength(0)
  await page.getByText('下一篇').click()
  await expect(page).toHaveURL(/article-detail\?id=2$/)
  await page.goBack()
  await expect(page.getByText('渡口')).toBeVisible()
})

test('a like needs a login, and appears once the service has confirmed it; liking a comment does not reload the comments', async ({
  page,
  service,
}) => {
  await open(page)
  await button(page, '点赞').first().click()
  await expect(page.getByText('请先登录')).toBeVisible()
  expect(await service.requests('articles.php', 'like')).toHaveLength(0)

  await signIn(page, service)
  await page.reload()
  await service.setNextReply({ file: 'articles.php', action: 'like', held: true })
  await button(page, '点赞').first().click()
  await expect(page.getByText('处理中，请稍候...')).toBeVisible()
  await expect(page.getByText('已点赞')).toBeHidden()
  await service.release()
  await expect(page.getByText('已点赞')).toBeVisible()

  const loaded = (await service.requests('creator.php', 'get_comments')).length
  await page
    .getByRole('button', { name: /的主页$/ })
    .first()
    .click()
  await expect(page).toHaveURL(/user-profile/)
  await page.goBack()
  const like = page.locator('#comment-section').getByRole('button', { name: '点赞' }).first()
  await like.click()
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  expect(await service.requests('creator.php', 'get_comments')).toHaveLength(loaded)
})

test('a like, reply or comment whose response was lost is neither undone nor sent twice', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page)
  const sent = async (file: string, action: string) => (await service.requests(file, action)).length
  const articles = 'articles.php'
  const creator = 'creator.php'
  await expect(button(page, '查看全部 45 条回复 >')).toBeVisible()

  await service.setNextReply({ file: articles, action: 'like', lose: true })
  await service.setNextReply({ file: articles, action: 'check_like', drop: true })
  await button(page, '点赞').first().click()
  await expect(page.getByText('操作失败')).toBeVisible()
  await button(page, '点赞').first().click()
  await expect(page.getByText('已点赞')).toBeVisible()
  expect(await sent(articles, 'like')).toBe(1)

  const comment = page.getByRole('article').filter({ has: button(page, '查看全部 45 条回复 >') })
  const like = comment.getByRole('button', { name: /^点赞/ }).first()
  const likes = Number((await like.textContent())!)
  await service.setNextReply({ file: creator, action: 'like_comment', ...timeoutAfterSuccess, held: true })
  await like.dblclick()
  await service.release()
  await expect(like).toHaveText(String(likes + 1))
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  expect(await sent(creator, 'like_comment')).toBe(1)

  await service.setNextReply({ file: creator, action: 'submit_reply', ...timeoutAfterSuccess })
  await comment.getByRole('button', { name: '回复', exact: true }).first().click()
  await page.getByRole('textbox', { name: /^回复 / }).fill('灯还亮着。')
  await button(page, '发表回复').click()
  await expect(page.getByText('回复成功')).toBeVisible()

  await service.setNextReply({ file: creator, action: 'add_comment', lose: true })
  await button(page, '写评论...').click()
  await page.getByRole('textbox', { name: '发表评论' }).fill('灯还亮着。')
  await button(page, '发表评论').click()
  await expect(page.getByText('评论成功')).toBeVisible()
  await expect(page.getByText('126 评论')).toBeVisible()
  expect([await sent(creator, 'add_comment'), await sent(creator, 'submit_reply')]).toEqual([1, 1])
})

test('only users with a phone number and a username of their own can comment on an article, and the comment appears after its review', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page)
  const count = page.getByRole('button', { name: /^\d+ 评论$/ })
  await expect(count).toHaveText('124 评论')
  await button(page, '写评论...').click()
  const field = page.getByRole('textbox', { name: '发表评论' })
  const send = button(page, '发表评论')

  await field.fill('灯'.repeat(99))
  await button(page, '😊 添加表情').click()
  await button(page, '😀').click()
  await expect(page.getByText('101/100')).toBeVisible()
  await expect(send).toBeDisabled()

  await field.fill('灯还亮着。')
  await renameUser(page, { phone: '' })
  await send.click()
  await expect(page.getByText('您还未绑定手机号，绑定手机号后才能发表评论。')).toBeVisible()
  await sheet(page, '提示').getByRole('button', { name: '取消' }).click()
  await renameUser(page, { phone: '13800000000', username: '用户123' })
  await send.click()
  await expect(page.getByText('您当前使用的是系统默认用户名，建议先修改用户名后再发表评论。')).toBeVisible()
  await sheet(page, '提示').getByRole('button', { name: '取消' }).click()
  await renameUser(page, { username: '墨白' })
  expect(await service.requests('creator.php', 'add_comment')).toHaveLength(0)

  await service.setNextReply({
    file: 'creator.php',
    action: 'add_comment',
    body: { code: 400, msg: '内容需要修改' },
  })
  await send.click()
  await expect(page.getByText('内容需要修改')).toBeVisible()
  await expect(field).toHaveValue('灯还亮着。')

  await service.setNextReply({ file: 'creator.php', action: 'add_comment', held: true })
  await send.click()
  await expect(page.getByText('正在审核中')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('正在审核中')).toBeVisible()
  await service.release()
  await expect(page.getByRole('article').filter({ hasText: '灯还亮着。' })).toBeInViewport()
  await expect(count).toHaveText('125 评论')
})

test('a reply to another reply quotes it; its draft survives a tap outside the sheet and a failed request, but not 取消', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page)
  await button(page, '查看全部 45 条回复 >').click()
  const thread = sheet(page, '全部回复')
  const reply = thread.getByRole('article').filter({ hasText: '谢谢，今晚就试。' }).first()
  const answer = page.getByRole('textbox', { name: /^回复 / })
  await reply.getByRole('button', { name: '回复' }).click()
  await answer.fill('写完告诉我')
  await page.touchscreen.tap(200, 100)
  await expect(answer).toBeHidden()
  await reply.getByRole('button', { name: '回复' }).click()
  await expect(answer).toHaveValue('写完告诉我')
  await button(page, '取消').click()
  await expect(answer).toBeHidden()
  await reply.getByRole('button', { name: '回复' }).click()
  await expect(answer).toHaveValue('')

  await answer.fill('写完告诉我')
  await service.setNextReply({ file: 'creator.php', action: 'submit_reply', drop: true })
  await button(page, '发表回复').click()
  await expect(page.getByText('回复失败')).toBeVisible()
  await button(page, '发表回复').click()
  await expect(answer).toBeHidden()
  await expect(thread.getByText('全部回复 (46)')).toBeVisible()
  const [{ body }] = (await service.requests('creator.php', 'submit_reply')).slice(-1)
  expect(body.content).toMatch(/^回复 @.+：谢谢，今晚就试。 \| 写完告诉我$/)
  expect(await service.get(`articleComments.${body.parent_id}.parent_id`)).toBe(0)
})

test('the reply sheet does not show the phone number of a user who uses it as a name', async ({
  page,
  service,
}) => {
  await service.set(`users.${await service.get('articleComments.1.user_id')}.username`, '13900000000')
  await signIn(page, service)
  await open(page)
  const comment = page.getByRole('article').filter({ hasText: '墨友' }).first()
  await comment.getByRole('button', { name: '回复', exact: true }).first().click()
  await expect(sheet(page, '回复 墨友').getByPlaceholder('回复 @墨友...')).toBeVisible()
})

test('all replies load while scrolling; a liked reply is also marked below its comment, and users can delete their own replies', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page)
  await button(page, '查看全部 45 条回复 >').click()
  const thread = sheet(page, '全部回复')
  const replies = thread.getByRole('article')
  for (const count of [20, 40, 45]) {
    await expect(replies).toHaveCount(count)
    await replies.last().scrollIntoViewIfNeeded()
  }
  const like = replies.first().getByRole('button', { name: /^点赞/ })
  await service.setNextReply({ file: 'creator.php', action: 'like_comment', drop: true })
  await service.setNextReply({ file: 'creator.php', action: 'get_comment_replies', drop: true, times: 3 })
  await like.click()
  await expect(page.getByText('操作失败')).toBeVisible()
  await like.click()
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  await service.setNextReply({ file: 'creator.php', action: 'delete_my_comment', lose: true })
  await thread.getByRole('button', { name: '删除' }).last().click()
  await button(page, '确定').click()
  await expect(page.getByText('删除成功')).toBeVisible()
  await expect(replies).toHaveCount(44)
  await expect(thread.getByText('全部回复 (44)')).toBeVisible()
  await expect(page.getByText('123 评论')).toBeVisible()
  await expect(page.locator('#comment-section [aria-pressed=true]')).toHaveCount(1)
})

for (const body of ['{"code":200,"data":null}', '[]'])
  test(`the page says that the article does not exist if the service replies ${body}`, async ({
    page,
    service,
  }) => {
    await service.setNextReply({ file: 'articles.php', action: 'detail', body })
    await open(page)
    await expect(page.getByText('文章不存在', { exact: true })).toBeVisible()
  })

test('an article or comments that failed to load can be retried; a link to a comment scrolls to it although pictures load late', async ({
  page,
  service,
}) => {
  const picture = '<p>雨</p><img src="/uploads/drawn/400x600/landscape/a.svg">'
  await service.set('articles.1.content', picture.repeat(12))
  await service.setNextReply({ file: 'articles.php', action: 'detail', drop: true })
  await service.setNextReply({ file: 'articles.php', action: 'detail', body: '<b>Fatal error</b>' })
  await service.setNextReply({ file: 'articles.php', action: 'detail', body: { code: 500, msg: '系统繁忙' } })
  await service.setNextReply({ file: 'creator.php', action: 'get_comments', status: 500 })
  await open(page, 'id=1&comment=57')
  const retry = button(page, '加载失败，点击重试')
  await retry.click()
  await retry.click()
  await expect(page.getByText('系统繁忙')).toBeVisible()
  await retry.click()
  await retry.click()
  await expect(page.locator('#comment-57')).toBeInViewport()
  await service.setNextReply({ file: 'creator.php', action: 'get_comments', status: 500 })
  await button(page, '加载更多').click()
  await retry.click()
  await expect(page.getByText('评论 (40)')).toBeVisible()
  await button(page, '124 评论').click()
  await expect(page.getByRole('heading', { name: '评论 (40)' })).toBeInViewport()
})

test('in youth mode, articles can be read and reported, but not liked, shared or commented on', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.clock.install({ time: new Date('2025-12-23T10:00:00+08:00') })
  await service.set('youthModes.1.on', true)
  await service.set('youthModes.1.password', '123456')
  await open(page)
  await expect(page.getByText('推荐阅读')).toBeVisible()
  await expect(button(page, '写作技巧')).toBeDisabled()
  for (const missing of ['评论', '点赞', '分享', '收藏'])
    await expect(page.getByRole('main').getByText(missing)).toHaveCount(0)

  await button(page, '举报文章').click()
  await button(page, '提交举报').click()
  await expect(page.getByText('请选择举报原因', { exact: true })).toBeVisible()
  await page.getByRole('radio', { name: '不当内容' }).click()
  await button(page, '提交举报').click()
  await expect(page.getByText('举报成功')).toBeVisible()
  await expect(sheet(page, '举报文章')).toBeHidden()
  await page.getByRole('button', { name: '伏笔不是埋得越深越好' }).click()
  await expect(page).toHaveURL(/article-detail\?id=3$/)
})
