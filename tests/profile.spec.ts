import type { Page } from '@playwright/test'
import { drag } from './drag'
import { logIn } from './log-in'
import { draw, withLocation } from './picture'
import { button, expect, signIn, test, type Service } from './scene'
import { setAppVisible } from './show-app'

test.use({ permissions: ['clipboard-read', 'clipboard-write'] })

/** Finds a tab by its text. Its accessible name may also contain the number of unread messages. */
const tab = (page: Page, name: string) =>
  page.getByRole('navigation', { name: '主导航' }).filter({ visible: true }).getByText(name)

async function openProfile(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/profile/profile')
  await expect(page.getByRole('heading', { name: '沈听澜' })).toBeVisible()
}

test('the profile tab opens the login page if the user is signed out', async ({ page, service }) => {
  await openProfile(page, service)
  await tab(page, '首页').click()
  await page.evaluate(() => localStorage.removeItem('token'))
  await tab(page, '我的').click()
  await expect(page.getByText('请先登录')).toBeVisible()
  await expect(page).toHaveURL(/login\/login$/)
  await button(page, '返回').click()
  await expect(page).toHaveURL(/index\/index$/)
})

test('the profile menu opens youth mode, the membership tab and the writing community', async ({
  page,
  service,
}) => {
  await openProfile(page, service)
  await button(page, '未成年人模式').click()
  await button(page, '开启未成年人模式').waitFor()
  for (const [name, address] of [
    ['会员中心', /#\/pages\/vip\/vip$/],
    ['全民编辑', /webview\?community=%2Fwriting%2Fmanuscripts%3Fmine%3Dposts&requireAuth=1$/],
  ] as const) {
    await page.goto('about:blank')
    await page.goto('/#/pages/profile/profile')
    await page.getByRole('link', { name, exact: true }).click()
    await expect(page).toHaveURL(address)
  }
})

test.describe('on a small phone with large text', () => {
  test.use({ isMobile: true, viewport: { width: 360, height: 640 } })

  test('the labels of the profile menu do not run into each other', async ({ page, service }) => {
    await openProfile(page, service)
    // Android's web view enlarges all text in the same way.
    await page.addStyleTag({ content: 'html > body { -webkit-text-size-adjust: 150% !important }' })
    const label = button(page, '未成年人模式')
    await expect.poll(() => label.evaluate((entry) => entry.scrollWidth > entry.clientWidth)).toBe(false)
  })
})

async function leaveAndReturn(page: Page) {
  await tab(page, '首页').click()
  await tab(page, '我的').click()
}
for (const [moment, reloadPictures] of [
  ['when the user returns to the page', leaveAndReturn],
  [
    'when the user pulls the page down',
    (page: Page) => drag(page, { x: 195, y: 240 }, { x: 195, y: 640 }, true),
  ],
] as const) {
  test(`an avatar that failed to load offline appears ${moment}`, async ({ page, service }) => {
    const pictures = '**/uploads/**'
    // The home page also shows the user's avatar. Block it there, because a cached avatar would appear even offline.
    await page.route(pictures, (route) => route.abort())
    await signIn(page, service)
    await page.goto('/')
    // Wait for the iframe before going offline: it is the last thing that the app loads in advance.
    await page.locator('iframe').waitFor({ state: 'attached' })
    await page.context().setOffline(true)
    await page.unroute(pictures)
    await tab(page, '我的').click()
    const name = page.getByRole('heading', { name: '沈听澜' })
    const picture = page.locator('header').filter({ has: name }).locator('img')
    await expect(name).toBeVisible()
    await expect(picture).toHaveCount(0)
    await page.context().setOffline(false)
    await reloadPictures(page)
    await expect(picture).toHaveJSProperty('naturalWidth', 200)
  })
}

test('the statistics show dashes until they have loaded, and stay if a reload fails', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file: 'index.php', action: 'get_user_stats', drop: true })
  await openProfile(page, service)
  const works = page.locator('dl div').filter({ hasText: '创作作品' })
  await expect(page.getByText('位用户已加入群聊')).toBeVisible()
  await expect(works).toHaveText('创作作品—')
  await tab(page, '首页').click()
  await tab(page, '我的').click()
  await expect(works).toHaveText('创作作品25')
  await service.setNextReply({ file: 'index.php', action: 'get_user_stats', status: 500 })
  await service.set('users.1.balance', '12.50')
  await tab(page, '首页').click()
  await tab(page, '我的').click()
  await expect(page.getByText('¥12.50')).toBeVisible()
  await expect(works).toHaveText('创作作品25')
})

test('a user who submits a report gets its text copied and sees how to contact the customer service', async ({
  page,
  service,
}) => {
  await openProfile(page, service)
  await button(page, '举报投诉').click()
  await button(page, '提交举报').click()
  await expect(page.getByText('请选择举报类型').last()).toBeVisible()
  await button(page, '我知道了').click()
  await button(page, '请选择举报类型').click()
  await button(page, '侵权抄袭').click()
  await page.getByLabel('举报内容').fill('有人把《长夜渡》换了名字又发了一遍')
  await page.goto('about:blank')
  await page.goto('/#/pages/profile/profile')
  await button(page, '举报投诉').click()
  await button(page, '提交举报').click()
  await expect(page.getByText('举报由客服受理，是否复制内容并联系客服？')).toBeVisible()
  await button(page, '确定').click()
  await expect(page).toHaveURL(/article-detail\?id=4$/)
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(
    '举报类型：侵权抄袭\n举报内容：有人把《长夜渡》换了名字又发了一遍',
  )
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  await button(page, '举报投诉').click()
  await expect(page.getByLabel('举报内容')).toHaveValue('')
})

async function openAccount(page: Page, service: Service, row: RegExp) {
  await signIn(page, service)
  await page.goto('/#/pages/edit-profile/edit-profile')
  await page.getByRole('button', { name: row }).click()
}

test('if the reply to a change of the username was lost, the change is not sent again, and if the price has changed, the user sees the new one before paying', async ({
  page,
  service,
}) => {
  await openAccount(page, service, /^用户名/)
  const name = page.getByPlaceholder('请输入新用户名（2-12位）')
  const change = async (to: string) => {
    await name.fill(to)
    await button(page, '确定').click()
  }
  await change('渡口守灯的人们')
  await expect(page.getByText('用户名最多6个中文或12个英文字符')).toBeVisible()
  await change('a')
  await expect(page.getByText('用户名至少2个字符')).toBeVisible()
  expect(await service.requests('index.php', 'update_username')).toHaveLength(0)

  // The service changes the username, but its reply is lost. Neither pressing Enter twice nor trying another name
  // sends a second change.
  await service.setNextReply({ file: 'index.php', action: 'update_username', held: true, lose: true })
  await service.setNextReply({ file: 'index.php', action: 'get_user_info', drop: true })
  await name.fill('渡口守灯人')
  await Promise.all([name.press('Enter'), name.press('Enter')])
  await service.release()
  await expect(page.getByText('结果尚未确认')).toBeVisible()
  await button(page, '知道了').click()
  await expect(name).toHaveValue('渡口守灯人')
  await change('守灯人')
  await expect(page.getByText('您现在的用户名是“渡口守灯人”')).toBeVisible()
  await button(page, '知道了').click()
  await expect(page.getByText('本次修改需消耗 20,000 字包')).toBeVisible()
  expect(await service.requests('index.php', 'update_username')).toHaveLength(1)

  await service.setNextReply({ file: 'index.php', action: 'update_username', lose: true })
  await button(page, '确定').click()
  await expect(name).toBeHidden()
  const row = page.getByRole('button', { name: '用户名 守灯人' })
  await expect(row).toBeVisible()

  // The first change of the username is free. While the dialog still says so, the user changes the name on another
  // device. The app then has to show the new price before it charges the user.
  await service.set('users.1.name_changes', 0)
  await row.click()
  await expect(page.getByText('首次修改免费')).toBeVisible()
  await service.set('users.1.name_changes', 1)
  await change('听灯人')
  await expect(page.getByText('费用已变化')).toBeVisible()
  await button(page, '知道了').click()
  await expect(page.getByText('本次修改需消耗 20,000 字包')).toBeVisible()
  expect(await service.requests('index.php', 'update_username')).toHaveLength(2)

  // After this timeout, the service may still change the username. So the app sends another change only if the user
  // agrees to pay for both.
  await service.setNextReply({ file: 'index.php', action: 'update_username', status: 504, body: 'timeout' })
  await button(page, '确定').click()
  await expect(page.getByText('新用户名可能稍后生效')).toBeVisible()
  await button(page, '知道了').click()
  await button(page, '确定').click()
  await button(page, '再等等').click()
  expect(await service.requests('index.php', 'update_username')).toHaveLength(3)

  await service.set('users.1.word_count', 19_999)
  await button(page, '确定').click()
  await button(page, '仍要修改').click()
  await expect(page.getByText('是否前往会员中心购买字包？')).toBeVisible()
  await button(page, '确定').last().click()
  await expect(page).toHaveURL(/vip\/vip$/)

  // When the user returns from the shop, the new name is still there.
  await page.goto('/#/pages/edit-profile/edit-profile')
  await row.click()
  await expect(name).toHaveValue('听灯人')
})

test('a user who has changed the profile on another device edits the newest bio, and does not pay for the same username again', async ({
  page,
  service,
}) => {
  await openAccount(page, service, /^个性签名/)
  await service.set('users.1.bio', '在平板上写的签名')
  await service.set('users.1.username', '守灯人')
  await service.set('users.1.name_changes', 1)
  for (const shown of [false, true]) await setAppVisible(page, shown)
  await expect(page.getByRole('textbox', { name: '个性签名' })).toHaveValue('在平板上写的签名')
  await button(page, '取消').click()

  await page.getByRole('button', { name: '用户名 守灯人' }).click()
  await page.getByPlaceholder('请输入新用户名（2-12位）').fill('守灯人')
  await button(page, '确定').click()
  await expect(page.getByText('这已经是您现在的用户名')).toBeVisible()
  expect(await service.requests('index.php', 'update_username')).toHaveLength(0)
})

test('a new username that the user has typed is still there after ✕, until they tap 取消', async ({
  page,
  service,
}) => {
  await openAccount(page, service, /^用户名/)
  const name = page.getByPlaceholder('请输入新用户名（2-12位）')
  await name.fill('渡口守灯人')
  for (const [leave, left] of [
    ['关闭', '渡口守灯人'],
    ['取消', ''],
  ] as const) {
    await button(page, leave).click()
    await expect(name).toBeHidden()
    await page.getByRole('button', { name: /^用户名/ }).click()
    await expect(name).toHaveValue(left)
  }
})

test('a refused avatar can be replaced, and an accepted one is uploaded without its GPS location', async ({
  page,
  service,
}) => {
  await openAccount(page, service, /^头像/)
  const choose = async (buffer: Buffer) => {
    const chooser = page.waitForEvent('filechooser')
    await button(page, '点击选择图片').click()
    await (await chooser).setFiles({ name: 'face.jpg', mimeType: 'image/jpeg', buffer })
  }
  await choose(Buffer.from('no picture'))
  await button(page, '确认上传').click()
  await expect(page.getByText('请上传 JPG、PNG、GIF 或 WebP 格式的图片')).toBeVisible()
  await button(page, '重新选择').click()
  const face = await draw(page, { width: 300, height: 200 })
  await choose(withLocation(face))
  await button(page, '确认上传').click()
  await expect(page.getByText('头像上传成功')).toBeVisible()
  await expect(page.getByRole('button', { name: '头像' }).locator('img')).toHaveAttribute('src', /uploads/)
  const [{ body }] = (await service.requests('avatar.php', 'upload')).slice(-1)
  expect(body.avatar).toMatchObject({ size: face.length, width: 300 })
})

test('a user who wants to delete the account is sent to the customer service', async ({ page, service }) => {
  await openAccount(page, service, /^注销账号/)
  await button(page, '确定注销').click()
  await expect(page.getByText('账号注销由客服办理，是否联系客服？')).toBeVisible()
  await button(page, '确定').click()
  await expect(page).toHaveURL(/article-detail\?id=4$/)
})

test('the password changes only if the old one is right and the new one is repeated correctly', async ({
  page,
  service,
}) => {
  await openAccount(page, service, /^修改密码/)
  const former = page.getByPlaceholder('请输入原密码')
  await former.fill('quillmore')
  await page.getByPlaceholder('请输入新密码').fill('riverside')
  await page.getByPlaceholder('请确认新密码').fill('riversade')
  await button(page, '确定').click()
  await expect(page.getByText('两次密码不一致')).toBeVisible()
  await page.getByPlaceholder('请确认新密码').fill('riverside')
  await button(page, '确定').click()
  await expect(page.getByText('原密码不正确')).toBeVisible()
  await button(page, '我知道了').click()
  await former.fill('quillmere')
  await button(page, '确定').click()
  await expect(page.getByText('密码修改成功')).toBeVisible()
  await button(page, '我知道了').click()
  await expect(former).toBeHidden()
  expect(await service.get('users.1.password')).toBe('riverside')
})

test('typed bank cards, passwords, phone numbers and addresses are never stored on the device', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const secret = '13712345678'
  for (const [address, opener, field = /./] of [
    ['wallet/wallet', /^绑定银行卡/],
    ['edit-profile/edit-profile', /^修改密码/],
    ['edit-profile/edit-profile', /^手机号/],
    ['points-mall/points-mall', '+ 新增收货地址'],
    ['profile/profile', '举报投诉', /手机号/],
  ] as const) {
    await page.goto('about:blank')
    await page.goto(`/#/pages/${address}`)
    if (address.startsWith('points')) await page.getByRole('tab', { name: '收货地址' }).click()
    await page.getByRole('button', { name: opener }).click()
    const fields = page.getByRole('dialog').getByPlaceholder(field)
    await expect(fields.first()).toBeVisible()
    for (const input of await fields.all()) await input.fill(secret)
    await page.goBack()
    await expect(fields).toHaveCount(0)
  }
  // Typed texts are stored with a delay, but at the latest when the app closes. So close it before checking that the
  // secret was not stored.
  await page.goto('about:blank')
  await page.goto('/')
  const storedTexts = await page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]))
  expect(storedTexts).toContain('user')
  expect(storedTexts).not.toContain(secret)
})

test('a phone number is bound with the code that was sent to it, even if the reply is lost', async ({
  page,
  service,
}) => {
  await openAccount(page, service, /^手机号 13800000000/)
  const phone = page.getByPlaceholder('请输入手机号')
  const code = page.getByPlaceholder('请输入验证码')
  await phone.fill('12345678901')
  await button(page, '获取验证码').click()
  await expect(page.getByText('请输入正确的手机号')).toBeVisible()
  await phone.fill('13712345678')
  await button(page, '获取验证码').click()
  await button(page, '我知道了').click()
  await expect(page.getByRole('button', { name: /^\d+s$/ })).toBeDisabled()
  await code.fill('000000')
  await button(page, '确定').click()
  await expect(page.getByText('验证码错误或已过期')).toBeVisible()
  await code.fill('123456')
  await service.setNextReply({ file: 'index.php', action: 'bind_phone', lose: true })
  await button(page, '确定').click()
  await expect(code).toBeHidden()
  await expect(page.getByRole('button', { name: '手机号 13712345678' })).toBeVisible()
})

test('the likes of a user are listed in two tabs, and a tap opens the liked content', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const empty = { code: 200, data: { items: [], next_cursor: '0' } }
  await service.setNextReply({ file: 'writing_community.php', action: 'list', body: empty })
  await page.goto('/#/pages/my-likes/my-likes')
  await expect(page.getByText('加载更多')).toBeVisible()
  await page.reload()
  const rows = page.getByRole('listitem')
  await expect(rows).toHaveCount(12)
  await service.setNextReply({ file: 'writing_community.php', action: 'list', drop: true })
  await rows.last().scrollIntoViewIfNeeded()
  await page.getByText('加载失败，点击重试').click()
  await expect(rows).toHaveCount(17)
  await expect(page.getByText('没有更多点赞了')).toBeVisible()

  await service.setNextReply({
    file: 'creator.php',
    action: 'get_my_likes',
    body: { code: 200, data: { total: 2, list: [like(0, 'article'), like(7, 'worldview')] } },
  })
  await page.getByRole('tab', { name: '其他内容' }).click()
  await expect(rows).toHaveCount(2)
  await page.getByRole('tab', { name: '创作社区' }).click()
  await page.getByRole('tab', { name: '其他内容' }).click()
  await page.getByText('我赞了这篇文章').click()
  await expect(page.getByText('内容已删除或不可访问')).toBeVisible()
  await page.getByText('我赞了这个世界').click()
  await expect(page).toHaveURL(/world-detail\?id=7$/)
  expect(await service.requests('creator.php', 'get_my_likes')).toHaveLength(1)

  await page.goBack()
  await page.getByRole('tab', { name: '创作社区' }).click()
  await rows.first().getByRole('button').click()
  await expect(page).toHaveURL(/webview\?community=.*record%3Dlike/)
})

test('the list of likes opens after the user has renewed an expired login', async ({ page, service }) => {
  await signIn(page, service)
  await page.goto('/#/pages/profile/profile')
  const likes = page.getByRole('link', { name: '我的点赞' })
  await likes.waitFor()
  await service.set(`endedTokens.${await page.evaluate(() => JSON.parse(localStorage.token))}`, true)
  await likes.click()
  await expect(page.getByText('登录已过期，请重新登录')).toBeVisible()
  await logIn(page)
  await expect(page).toHaveURL(/my-likes$/)
  await expect(page.getByRole('listitem')).toHaveCount(12)
})

/** Returns a like whose id is always 1, so the app can only tell two such likes apart by their type. */
const like = (source_id: number, source_type: string) => ({ id: 1, source_id, source_type, title: '渡口' })
