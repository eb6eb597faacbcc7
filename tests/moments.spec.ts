import type { Page } from '@playwright/test'
import { drag } from './drag'
import { expect, errorAfterSuccess, timeoutAfterSuccess, signIn, test } from './scene'

const open = (page: Page) => page.goto('/#/pages/discover/discover?tab=moment')
const card = (page: Page, name: string) => page.getByRole('article').filter({ hasText: `和 ${name} 聊聊` })
const sheet = (page: Page) => page.getByRole('dialog', { name: '评论' })
const comment = (page: Page, text: string) =>
  sheet(page).getByRole('article').filter({ hasText: text }).first()
const notice = (page: Page, text: string) => page.getByRole('dialog').filter({ hasText: text })

async function remove(page: Page, text: string) {
  await comment(page, text).getByRole('button', { name: '删除' }).first().tap()
  await notice(page, '确定删除这条评论吗？').getByRole('button', { name: '确定' }).tap()
}

test('a deleted comment disappears with its replies, but stays if the service refuses', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page)
  await card(page, '沈渡').getByRole('button', { name: '💬 7' }).tap()

  const refusal = { code: 403, msg: '活动期间不能删除评论' }
  await service.setNextReply({ file: 'moments.php', action: 'delete_my_comment', body: refusal })
  await remove(page, '明明什么也没说')
  await notice(page, refusal.msg).getByRole('button', { name: '我知道了' }).tap()
  await expect(comment(page, '明明什么也没说')).toBeVisible()

  await service.setNextReply({ file: 'moments.php', action: 'delete_my_comment', lose: true })
  await remove(page, '下次我带一坛酒来')
  await expect(comment(page, '下次我带一坛酒来')).toBeHidden()
  await sheet(page).getByRole('button', { name: '关闭' }).tap()
  await expect(card(page, '沈渡').getByRole('button', { name: '💬 4' })).toBeVisible()
  await expect(card(page, '沈渡').getByText('下次我带一坛酒来')).toBeHidden()
})

test('a comment stays in the input field until the service has accepted it', async ({ page, service }) => {
  await signIn(page, service)
  await open(page)
  await card(page, '沈渡').getByText('田鼠托我向你问好').tap()
  const field = sheet(page).getByPlaceholder('回复 阿迟：')
  const send = sheet(page).getByRole('button', { name: '发送' })
  await expect(send).toBeDisabled()
  await field.fill('它们搬家了吗？')

  await service.setNextReply({
    file: 'moments.php',
    action: 'add_comment',
    body: { code: 500, msg: '请文明发言' },
  })
  await send.tap()
  await notice(page, '请文明发言').getByRole('button', { name: '我知道了' }).tap()
  for (const leave of [() => page.goBack(), () => sheet(page).getByRole('button', { name: '关闭' }).tap()]) {
    await leave()
    await expect(sheet(page)).toBeHidden()
    await card(page, '沈渡').getByRole('button', { name: '💬 7' }).tap()
    await expect(field).toHaveValue('它们搬家了吗？')
  }

  await field.press('Enter')
  await expect(comment(page, '田鼠托我向你问好').getByRole('article')).toContainText('它们搬家了吗？')
  await expect(sheet(page).getByPlaceholder('写评论...')).toHaveValue('')
  await sheet(page).getByRole('button', { name: '关闭' }).tap()
  await expect(card(page, '沈渡').getByRole('button', { name: '💬 8' })).toBeVisible()
})

test('likes and comments are saved exactly once, even if the reply is lost or incomplete', async ({
  page,
  service,
}) => {
  const file = 'moments.php'
  await signIn(page, service)
  await open(page)
  const like = card(page, '沈渡').getByRole('button', { name: /^❤/ })
  const likes = Number((await like.textContent())!.replace(/\D/g, ''))
  await service.setNextReply({ file, action: 'like_moment', ...errorAfterSuccess })
  await like.tap()
  await expect(like).toHaveText(`❤ ${likes + 1}`)

  await card(page, '沈渡').getByRole('button', { name: '💬 7' }).tap()
  await expect(comment(page, '明明什么也没说')).toBeVisible()
  const field = sheet(page).getByPlaceholder('写评论...')
  for (const [text, answer] of [
    ['灯还亮着。', { lose: true }],
    ['我也看见了。', { lose: true, body: { data: { id: 99 } } }],
    ['它一直亮着。', errorAfterSuccess],
  ] as const) {
    await service.setNextReply({ file, action: 'add_comment', ...answer })
    await field.fill(text)
    await field.press('Enter')
    await expect(comment(page, text)).toBeVisible()
    await expect(field).toHaveValue('')
  }

  await service.setNextReply({ file, action: 'add_comment', ...timeoutAfterSuccess })
  await comment(page, '明明什么也没说').getByRole('button', { name: '回复', exact: true }).first().tap()
  const reply = sheet(page).getByPlaceholder(/^回复 /)
  await reply.fill('说了的。')
  await reply.press('Enter')
  await expect(comment(page, '明明什么也没说').getByText('说了的。')).toBeVisible()
  await expect(field).toHaveValue('')
  expect(await service.requests(file, 'add_comment')).toHaveLength(4)
})

test('all comments and replies can be loaded, and none appears twice', async ({ page, service }) => {
  await open(page)
  await card(page, '苏晴').getByRole('button', { name: '💬 65' }).tap()
  const replies = sheet(page).getByRole('article').first().getByRole('article')
  await sheet(page).getByRole('button', { name: '展开 58 条回复' }).tap()
  await expect(replies).toHaveCount(50)
  await service.setNextReply({ file: 'moments.php', action: 'get_comment_replies', status: 500 })
  await sheet(page).getByRole('button', { name: '展开 10 条回复' }).tap()
  await sheet(page).getByRole('button', { name: '加载失败，点击重试' }).tap()
  await expect(replies).toHaveCount(60)
  await sheet(page).getByRole('button', { name: '关闭' }).tap()

  await card(page, '老船工').getByRole('button', { name: '💬 45' }).tap()
  const rows = sheet(page).getByRole('article')
  await expect(rows).toHaveCount(20)
  await service.setNextReply({ file: 'moments.php', action: 'get_comments', held: true })
  await sheet(page).getByRole('button', { name: '加载更多评论' }).dblclick()
  await service.release()
  await expect(rows).toHaveCount(40)
  await sheet(page).getByRole('button', { name: '加载更多评论' }).tap()
  await expect(rows).toHaveCount(45)
})

test('if the user opens the comments of another post (动态) before those of the first have loaded, the two are not mixed up', async ({
  page,
  service,
}) => {
  await open(page)
  await expect(card(page, '沈渡').getByText('查看全部 7 条评论')).toBeVisible()
  const asked = () => service.requests('moments.php', 'get_comments')
  await expect.poll(asked).toHaveLength(20)
  await service.setNextReply({ file: 'moments.php', action: 'get_comments', held: true })
  const late = page.waitForResponse((reply) => /moment_id=1&.*limit=20/.test(reply.url()))
  await card(page, '沈渡').getByText('查看全部 7 条评论').tap()
  await expect.poll(asked).toHaveLength(21)
  await sheet(page).getByRole('button', { name: '关闭' }).tap()
  await card(page, '苏晴').getByRole('button', { name: '💬 65' }).tap()
  await expect(sheet(page).getByRole('article').first()).toContainText('展开 58 条回复')
  await service.release()
  await late
  await expect(sheet(page).getByText('明明什么也没说')).toBeHidden()
})

test('pulling down the moments refreshes them, pulling down their comments does not', async ({
  page,
  service,
}) => {
  const asked = async () => (await service.requests('moments.php', 'list_public_random')).length
  const pullDown = (from: number) => drag(page, { x: 195, y: from }, { x: 195, y: from + 250 }, true)
  await open(page)
  await card(page, '沈渡').getByRole('button', { name: '💬 7' }).tap()
  await expect(comment(page, '明明什么也没说')).toBeVisible()
  await page.getByRole('main').evaluate((main) => main.parentElement!.scrollTo(0, 0))
  await pullDown(450)
  await sheet(page).getByRole('button', { name: '关闭' }).tap()
  await expect(sheet(page)).toBeHidden()
  expect(await asked()).toBe(1)
  await pullDown(150)
  await expect.poll(asked).toBe(2)
})

test('liking a moment without a login opens the login page and sends no like', async ({ page, service }) => {
  await open(page)
  await card(page, '沈渡').getByRole('button', { name: '❤ 12', exact: true }).tap()
  await notice(page, '请先登录后再点赞').getByRole('button', { name: '确定' }).tap()
  await expect(page).toHaveURL(/login\/login/)
  expect(await service.requests('moments.php', 'like_moment')).toHaveLength(0)
})

test('the user can chat with the character of a post (动态) even if the service sends the post without the id of the character', async ({
  page,
  service,
}) => {
  const moment = { id: 5, character_name: '顾临舟', content: '今天的风很轻。', thumb_url: '/icon.svg' }
  const list = [moment, null, { id: 6, character_name: null }]
  await service.setNextReply({ file: 'moments.php', action: 'list_public_random', body: { list } })
  await open(page)
  await service.setNextReply({ file: 'moments.php', action: 'get_by_id', status: 500 })
  const chat = page.getByRole('button', { name: '和 顾临舟 聊聊这条动态' })
  await chat.tap()
  await expect(page.getByText('未能识别角色，请到角色页发起对话')).toBeVisible()
  await service.setNextReply({ file: 'moments.php', action: 'get_by_id', held: true, times: 2 })
  await chat.dblclick()
  await service.release()
  await expect(page).toHaveURL(/chat\?id=\d+&source=moment&source_id=5$/)
  expect(await page.evaluate(() => localStorage.chat_entry_character_id)).toBeTruthy()
  await notice(page, '请先登录后再和角色对话，是否前往登录？').getByRole('button', { name: '取消' }).tap()
  await page.goBack()
  await expect(chat).toBeVisible()
})
