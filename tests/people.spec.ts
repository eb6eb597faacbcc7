import type { Page } from '@playwright/test'
import { button, expect, signIn, test } from './scene'

const tab = (page: Page, name: string) => page.getByRole('tab', { name })
const rows = (page: Page) => page.getByRole('listitem').filter({ visible: true })
const failure = (page: Page) => button(page, '加载失败，点击重试')

test('after tapping 关注 or 取消关注, the user has to wait 30 seconds before following again', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.clock.install()
  await page.goto('/#/pages/user-profile/user-profile?id=2')
  const followers = page.getByRole('button', { name: /粉丝$/ })
  await expect(followers).toHaveText('8粉丝')

  await service.setNextReply({
    file: 'user-profile.php',
    action: 'follow_user',
    status: 400,
    body: { code: 400, msg: '操作频繁' },
  })
  await button(page, '+ 关注').tap()
  await page.getByRole('dialog').getByText('操作频繁').waitFor()
  await button(page, '我知道了').tap()
  await expect(button(page, '+ 关注')).toBeDisabled()
  await page.clock.fastForward(30_000)
  // The service saves the follow, but its reply is lost. If the app sent the request again, it would unfollow the
  // user.
  await service.setNextReply({ file: 'user-profile.php', action: 'follow_user', lose: true })
  await service.setNextReply({
    file: 'user-profile.php',
    action: 'get_profile',
    status: 504,
    body: 'timeout',
  })
  await button(page, '+ 关注').tap()
  await page.getByRole('dialog').getByText('操作失败，请重试').waitFor()
  await button(page, '我知道了').tap()
  await page.clock.fastForward(30_000)
  await button(page, '+ 关注').tap()
  await expect(followers).toHaveText('9粉丝')

  await button(page, '取消关注').tap()
  await button(page, '确定').tap()
  await expect(followers).toHaveText('8粉丝')
  await expect(button(page, '+ 关注')).toBeDisabled()
  await page.clock.fastForward(30_000)
  await expect(button(page, '+ 关注')).toBeEnabled()

  // Meanwhile the user has followed the same person on another page, so a tap on + 关注 must not unfollow them.
  await service.set('follows.1:2', true)
  await followers.tap()
  await page.goBack()
  await button(page, '+ 关注').tap()
  await expect(button(page, '取消关注')).toBeVisible()
})

test('a user page only shows the works of the open tab, even if the reply for another tab arrives late', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file: 'user-profile.php', action: 'get_user_characters', held: true })
  const late = page.waitForResponse(/get_user_characters/)
  await page.goto('/#/pages/user-profile/user-profile?id=1')
  await tab(page, '世界大陆').tap()
  await expect(rows(page).filter({ hasText: '九州行旅图' })).toBeVisible()
  await service.release()
  await late
  await expect(rows(page)).toHaveCount(20)

  await service.setNextReply({ file: 'user-profile.php', action: 'get_user_worlds', status: 500 })
  await button(page, '加载更多').tap()
  await failure(page).tap()
  await expect(rows(page)).toHaveCount(30)
  await expect(page.getByText('到底了')).toBeVisible()
})

test('a tap on an answer opens it in the writing community, without a login', async ({ page, service }) => {
  await service.setNextReply({ file: 'user-profile.php', action: 'get_user_community_posts', drop: true })
  await page.goto('/#/pages/user-profile/user-profile?id=10&tab=community')
  await failure(page).tap()
  const answer = rows(page).filter({ hasText: '创作圈回答' })
  await answer.tap()
  await expect(page).toHaveURL(/community=%2Fwriting%3Fkind%3Ddiscussion%26post%3D\d+%26answer%3D\d+$/)
})

test('the list of followed users loads page by page while scrolling, and nobody is missing', async ({
  page,
  service,
}) => {
  await page.goto('/#/pages/user-follows/user-follows?id=1&type=following')
  await expect(page.getByRole('heading', { name: '关注' })).toBeVisible()
  await expect(rows(page)).toHaveCount(20)
  await service.setNextReply({ file: 'user-profile.php', action: 'get_following', status: 500 })
  await rows(page).last().scrollIntoViewIfNeeded()
  await failure(page).tap()
  await expect(rows(page)).toHaveCount(40)
  await rows(page).last().scrollIntoViewIfNeeded()
  await expect(rows(page)).toHaveCount(47)
  await expect(page.getByText('到底了')).toBeVisible()
})

test('lists show 墨友 instead of a name that is a phone number', async ({ page, service }) => {
  await signIn(page, service)
  const name = '13700000005'
  const row = { id: 5, username: name, sender_name: name, author: name, kind: 'help', type: 'follow' }
  for (const [file, action, address] of [
    ['user-profile.php', 'get_followers', 'user-follows/user-follows?id=1'],
    ['user-profile.php', 'search_users', 'search/search?type=user'],
    ['index.php', 'get_notifications', 'message-center/message-center'],
    ['writing_community.php', 'list', 'search/search?type=circle'],
  ]) {
    const data = { list: [row], items: [row], total: 1 }
    await service.setNextReply({ file, action, body: { code: 200, data } })
    await page.goto(`/#/pages/${address}`)
    await expect(rows(page).getByText('墨友', { exact: true })).toBeVisible()
    await expect(page.getByText(name)).toHaveCount(0)
  }
})

test('if the list of followers (粉丝) loads only after the user has switched to the followed people (关注), it does not replace them', async ({
  page,
  service,
}) => {
  const busy = { code: 500, msg: '系统繁忙' }
  await service.setNextReply({ file: 'creator-profile.php', action: 'get_profile', body: busy })
  await page.goto('/#/pages/creator-profile/creator-profile?id=4')
  await expect(page.getByText('系统繁忙')).toBeVisible()
  await failure(page).tap()
  await service.setNextReply({ file: 'creator-profile.php', action: 'get_public_library', status: 500 })
  await tab(page, '公有库').tap()
  await failure(page).tap()
  await expect(rows(page).filter({ hasText: '老派侦探腔' }).first()).toBeVisible()

  await service.setNextReply({ file: 'user-profile.php', action: 'get_followers', held: true })
  const late = page.waitForResponse(/get_followers/)
  await page.getByRole('button', { name: /粉丝$/ }).tap()
  const sheet = page.getByRole('dialog')
  await sheet.getByText('加载中').waitFor()
  await button(page, '关闭').tap()
  await expect(sheet).toBeHidden()
  await page.getByRole('button', { name: /关注$/ }).tap()
  const people = sheet.getByRole('button', { name: /粉丝$/ })
  await expect(people).toHaveText(/青梧/)
  await service.release()
  await late
  await expect(people).toHaveText(/青梧/)
  await button(page, '关闭').tap()
  await expect(sheet).toBeHidden()

  await page.getByRole('button', { name: /粉丝$/ }).tap()
  await sheet.getByRole('button', { name: /粉丝$/ }).first().tap()
  await expect(page).toHaveURL(/user-profile\?id=\d+$/)
  await page.goBack()
  await expect(sheet).toBeHidden()
})

test('a typed reason for reporting a user survives a tap beside the dialog', async ({ page, service }) => {
  await signIn(page, service)
  await page.goto('/#/pages/user-profile/user-profile?id=2')
  const reason = page.getByRole('textbox', { name: '举报原因' })
  await button(page, '举报').tap()
  await reason.fill('冒充我的读者群管理员')
  await page.touchscreen.tap(20, 20)
  await expect(reason).toBeHidden()
  await button(page, '举报').tap()
  await expect(reason).toHaveValue('冒充我的读者群管理员')
  await button(page, '确定').tap()
  await expect(page.getByText('举报成功')).toBeVisible()
})

test('users can write a signature on their own page, and the text is kept until the service accepts it', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/user-profile/user-profile?id=1')
  await button(page, '编辑签名').tap()
  await expect(button(page, '举报')).toBeHidden()
  const field = page.getByPlaceholder('写点什么…')
  const signature = '船还没有开。\n灯还亮着。'
  await field.fill(`  ${signature} `)
  await page.goBack()
  await expect(field).toBeHidden()
  await page.reload()
  await button(page, '编辑签名').tap()
  await expect(field).toHaveValue(`  ${signature} `)
  await service.setNextReply({
    file: 'user-profile.php',
    action: 'update_bio',
    body: '<html>维护中</html>',
    held: true,
  })
  await button(page, '保存').tap()
  // Text that is typed while the signature is being saved would be lost, so the field must not accept it.
  await field.focus()
  await page.keyboard.type('灯')
  await service.release()
  await page.getByText('保存失败').waitFor()
  await button(page, '我知道了').tap()
  await button(page, '保存').tap()
  await expect(field).toBeHidden()
  // Both lines are shown below each other.
  expect(await page.getByText('船还没有开。').innerText()).toBe(signature)
  await page.reload()
  await button(page, '编辑签名').tap()
  await expect(field).toHaveValue(signature)
})

for (const [situation, address, text] of [
  ['a user page that is opened without a valid user id', 'user-profile/user-profile?id=-3', '缺少用户ID'],
  ['a creator page that is opened without a creator id', 'creator-profile/creator-profile', '缺少创作者ID'],
  ['the page of a user who does not exist', 'user-profile/user-profile?id=999', '用户不存在'],
  [
    'a list of followers that is opened without a valid user id',
    'user-follows/user-follows?id=0',
    '暂无粉丝',
  ],
])
  test(`${situation} says ${text} and has no retry button`, async ({ page }) => {
    await page.goto(`/#/pages/${address}`)
    await expect(page.getByText(text)).toBeVisible()
    await expect(failure(page)).toBeHidden()
  })

test('a character that its creator deletes also disappears from the list on the page of the creator', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/user-profile/user-profile?id=1')
  const deleted = rows(page).filter({ hasText: '苏晴' })
  await deleted.getByRole('button').tap()
  await button(page, '角色设置').tap()
  await button(page, '删除角色').tap()
  await button(page, '确定').tap()
  await button(page, '我知道了').tap()
  await expect(rows(page).filter({ hasText: '沈渡' })).toBeVisible()
  await expect(deleted).toBeHidden()
})
