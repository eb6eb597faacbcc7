import type { Page } from '@playwright/test'
import { freezeAnimations } from './animations'
import { logIn } from './log-in'
import { draw } from './picture'
import { button, expireLogin, expect, errorAfterSuccess, signIn, test, type Service } from './scene'

const notice = (page: Page, text: string) => page.getByRole('dialog').filter({ hasText: text })
const field = (page: Page) => page.getByPlaceholder('和他说点什么……')
const row = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text })

async function open(page: Page, character: number) {
  await page.goto(`/#/pages/chat/chat?id=${character}`)
  await expect(field(page)).toBeVisible()
}

/** Opens a chat in which the user has turned off the question about the cost of each message. */
async function openKnown(page: Page, service: Service, character = 2) {
  await service.set(`chats.${character}.no_deduct_tip`, 1)
  await open(page, character)
}

async function say(page: Page, text: string) {
  await field(page).fill(text)
  await button(page, '发送').tap()
}

async function pickPicture(page: Page, name: string) {
  await button(page, '更多').tap()
  const chooser = page.waitForEvent('filechooser')
  await button(page, '相册').tap()
  const buffer = await draw(page, { width: 400, height: 300 })
  await (await chooser).setFiles({ name, mimeType: 'image/jpeg', buffer })
}

test.beforeEach(({ page, service }) => signIn(page, service))

test('a greeting of the character that arrives late appears above the message that the user has already sent', async ({
  page,
  service,
}) => {
  await service.set('chats.7.greeting_in', 1000)
  await service.set('chats.7.no_deduct_tip', 1)
  await open(page, 7)
  await expect(page.getByText('开场白生成中，请稍候...')).toBeVisible()
  await service.setNextReply({ file: 'chat.php', action: 'send_message', held: true })
  await say(page, '有人吗？')
  const rows = page.getByRole('article')
  await expect(rows).toHaveCount(1)
  await service.set('chats.7.greeting_in', 1)
  await expect(page.getByText('开场白生成中，请稍候...')).toBeHidden()
  await expect(rows).toHaveCount(2)
  await expect(rows.nth(1)).toContainText('有人吗？')
  await service.release()
  await expect(rows).toHaveCount(3)
  await expect(button(rows.nth(0), '删除')).toBeHidden()
  await expect(button(rows.nth(2), '删除')).toBeVisible()
})

test('screen readers say who has written each message, even if the user has no avatar', async ({
  page,
  service,
}) => {
  await open(page, 1)
  await expect(row(page, '在想什么？').getByRole('img', { name: '我' })).toBeVisible()
  await expect(row(page, '那盏灯，还在渡口').getByRole('img', { name: '沈渡' })).toBeVisible()
  await service.set('users.1.avatar', '')
  await page.evaluate(() => {
    localStorage.user = JSON.stringify({ ...JSON.parse(localStorage.user), avatar: '' })
  })
  await page.reload()
  await expect(row(page, '在想什么？').getByRole('img', { name: '我' })).toHaveClass(/nobody/)
})

test('the cost of a message is shown until the user ticks 不再提示', async ({ page, service }) => {
  const question = notice(page, '字包扣费说明')
  await open(page, 2)
  await say(page, `${'灯'.repeat(1000)} `)
  await expect(question).toContainText('本次对话预计预扣 2001 字包')
  await expect(question).toContainText('（输入 1001 字 + AI 回复押金 1000 字）')
  await button(question, '取消').tap()

  await say(page, '灯'.repeat(1000))
  await expect(question).toContainText('本次对话预计预扣 1000 字包')
  await expect(question).toContainText('（输入不超过 1000 字，按 1000 字包预扣）')
  await service.setNextReply({ file: 'chat.php', action: 'toggle_deduct_tip', lose: true, body: {} })
  await question.getByText('已了解，不再提示').tap()
  await button(question, '确认发送').dblclick()
  await expect(row(page, '灯灯灯')).toHaveCount(1)
  await expect(button(row(page, '灯灯灯'), '删除')).toBeVisible()
  const [first] = await service.requests('chat.php', 'send_message')
  expect(first!.body.no_tip).toBe(1)

  await say(page, '还在吗？')
  await expect(button(row(page, '还在吗？'), '删除')).toBeVisible()
  await expect(question).toBeHidden()
  await page.reload()
  await say(page, '我又来了')
  await expect(row(page, '我又来了')).toBeVisible()
  await expect(question).toBeHidden()
})

test('a refused message returns to the input field, with its picture', async ({ page, service }) => {
  await openKnown(page, service)
  await pickPicture(page, 'lamp.jpg')
  const picture = button(page, '移除图片')
  await expect(picture).toBeVisible()

  const refuse = (body: object) => service.setNextReply({ file: 'chat.php', action: 'send_message', body })
  await refuse({ code: 500, msg: '服务繁忙' })
  await say(page, '看这盏灯')
  await button(notice(page, '服务繁忙'), '我知道了').tap()
  await expect(row(page, '看这盏灯')).toBeHidden()
  await expect(field(page)).toHaveValue('看这盏灯')
  await expect(picture).toBeVisible()

  // The user leaves the chat to buy credits. The message is still in the field when the chat opens again.
  await refuse({ code: 402, msg: '字包余额不足，请先购买字包' })
  await button(page, '发送').tap()
  await button(notice(page, '字包余额不足，请先购买字包'), '去开通').tap()
  await expect(page).toHaveURL(/vip/)
  await open(page, 2)
  await expect(field(page)).toHaveValue('看这盏灯')
  await expect(picture).toBeVisible()
})

test('Enter sends nothing while a picture is uploading or an input method is open', async ({
  page,
  service,
}) => {
  await openKnown(page, service)
  await field(page).fill('看这盏灯')
  await field(page).dispatchEvent('keydown', { key: 'Enter', keyCode: 229 })
  await service.setNextReply({ file: 'chat.php', action: 'upload_image', held: true })
  await pickPicture(page, 'lamp.jpg')
  await expect(page.getByText('图片上传中')).toBeVisible()
  await field(page).press('Enter')
  await service.release()
  await expect(button(page, '移除图片')).toBeVisible()
  await field(page).press('Enter')

  await expect(page.getByRole('article')).toHaveCount(5)
  const sent = await service.requests('chat.php', 'send_message')
  expect(sent.map(({ body }) => body.type)).toEqual(['image'])
  const picture = (await button(page, '查看图片').boundingBox())!
  expect(picture.x).toBeGreaterThan(100)
})

test('a message and its reply appear even if the response was lost', async ({ page, service }) => {
  await openKnown(page, service)
  await service.setNextReply({ file: 'chat.php', action: 'send_message', lose: true })
  await say(page, '听得见吗？')
  await expect(row(page, '听得见吗？')).toHaveCount(1)
  const rows = page.getByRole('article')
  await expect(rows).toHaveCount(5)
  await expect(field(page)).toBeEditable()
  await expect(field(page)).toHaveValue('')

  await service.setNextReply({ file: 'chat.php', action: 'rephrase_message', lose: true })
  const before = await rows.last().textContent()
  await button(rows.last(), '重新编辑').tap()
  await button(page, '确认重说').tap()
  await expect(page.getByText('已重新编辑')).toBeVisible()
  await expect(rows.last()).not.toHaveText(before!)

  // The service stores the message, but its reply contains no data.
  const silent = { code: 200, data: {} }
  await service.setNextReply({ file: 'chat.php', action: 'send_message', lose: true, body: silent })
  await say(page, '还听得见吗？')
  await expect(button(row(page, '还听得见吗？'), '删除')).toBeVisible()
  await expect(rows).toHaveCount(7)

  // The service stores the message and the character's reply, but then reports an error.
  const refusal = { code: 500, msg: '会员服务繁忙' }
  await service.setNextReply({
    file: 'chat.php',
    action: 'send_message',
    ...errorAfterSuccess,
    body: refusal,
  })
  await say(page, '现在呢？')
  await expect(button(row(page, '现在呢？'), '删除')).toBeVisible()
  await expect(rows).toHaveCount(9)
})

test('an unanswered message is looked for on the service before it is sent again', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await openKnown(page, service)
  await service.setNextReply({ file: 'chat.php', action: 'send_message', drop: true })
  await say(page, '听得见吗？')
  const lost = notice(page, '没有收到答复，内容可能仍在生成')
  await expect(async () => {
    await page.clock.runFor(2500)
    expect(await lost.isVisible()).toBe(true)
  }).toPass()
  await button(lost, '我知道了').tap()
  await button(page, '发送').tap()
  await button(notice(page, '再次生成会另外扣费'), '再等等').tap()
  await expect(field(page)).toHaveValue('听得见吗？')

  await page.evaluate(() =>
    fetch('/api/chat.php?action=send_message', {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        Authorization: `Bearer ${JSON.parse(localStorage.token)}`,
      },
      body: JSON.stringify({ session_id: 2, content: '听得见吗？', type: 'text' }),
    }),
  )
  await button(page, '发送').tap()
  await expect(page.getByRole('article')).toHaveCount(5)
  await expect(row(page, '听得见吗？')).toHaveCount(1)
  await expect(field(page)).toHaveValue('')
  expect(await service.requests('chat.php', 'send_message')).toHaveLength(2)
})

test('clearing a chat asks first, and succeeds even if the response is lost', async ({ page, service }) => {
  await openKnown(page, service)
  await button(page, '聊天设置').tap()
  const clear = async (answer: string) => {
    await button(page, '清空当前聊天记录').tap()
    await button(notice(page, '角色将失去所有记忆'), answer).tap()
  }
  await clear('取消')
  await service.setNextReply({ file: 'chat.php', action: 'clear_messages', lose: true })
  await clear('确定')
  await expect(page.getByText('聊天记录已清空')).toBeVisible()
  await expect(page.getByRole('article')).toHaveCount(0)
  expect(await service.requests('chat.php', 'clear_messages')).toHaveLength(1)
})

test('a reply that arrives after the page was left is shown when the chat opens again', async ({
  page,
  service,
}) => {
  await openKnown(page, service)
  await service.setNextReply({ file: 'chat.php', action: 'send_message', held: true })
  // The chat already contains a message with this text.
  await say(page, '在想什么？')
  await expect(row(page, '在想什么？')).toHaveCount(2)
  await page.goto('/#/pages/index/index')
  await open(page, 2)
  await expect(row(page, '在想什么？')).toHaveCount(2)
  await service.release()
  await expect(page.getByRole('article')).toHaveCount(5)
  await expect(field(page)).toHaveValue('')
})

test('a reply is visible at once, even if the user has moved the chat a little while waiting for it', async ({
  page,
  service,
}) => {
  await page.setViewportSize({ width: 390, height: 600 })
  await openKnown(page, service)
  await service.setNextReply({ file: 'chat.php', action: 'send_message', held: true })
  await say(page, '渡口今晚还亮着灯吗？'.repeat(12))
  const messages = page.getByRole('article')
  await expect(messages).toHaveCount(4)
  await expect(messages.last()).toBeInViewport({ ratio: 0.9 })
  const { y } = (await messages.last().boundingBox())!
  await messages.last().hover()
  await page.mouse.wheel(0, -40)
  await expect.poll(async () => (await messages.last().boundingBox())!.y).toBe(y + 40)
  await service.release()
  await expect(messages).toHaveCount(5)
  await expect(messages.last()).toBeInViewport({ ratio: 0.9 })
})

test('scrolling up loads the older messages of a long chat, each of them once', async ({ page, service }) => {
  await openKnown(page, service, 1)
  const rows = page.getByRole('article')
  await expect(rows).toHaveCount(20)
  for (const [reply, question] of [
    ['走的人都这么说', '我要走了。'],
    ['先学会站着不说话', '教我撑船吧。'],
  ]) {
    await service.setNextReply({ file: 'chat.php', action: 'delete_message', held: true })
    await button(row(page, reply), '删除').tap()
    await button(notice(page, '确定删除这一轮对话吗？'), '确定').tap()
    await expect(page.getByText('删除中...')).toBeVisible()
    await service.release()
    await expect(page.getByText('已删除')).toBeVisible()
    await expect(row(page, question)).toBeHidden()
  }
  await say(page, '又是一天')
  await expect(rows).toHaveCount(18)

  const list = page.getByRole('log')
  const oldest = rows.first()
  const text = (await oldest.textContent())!
  await service.setNextReply({ file: 'chat.php', action: 'get_messages', status: 500 })
  await list.evaluate((element) => element.scrollTo(0, 0))
  await expect(button(page, '加载失败，点击重试')).toBeVisible()
  await service.setNextReply({ file: 'chat.php', action: 'get_messages', held: true })
  await list.evaluate((element) => element.scrollTo(0, 30))
  await expect(page.getByText('加载更多消息...')).toBeVisible()
  const before = (await oldest.boundingBox())!.y
  await service.release()
  await expect(rows).not.toHaveCount(18)
  const after = (await row(page, text.slice(0, 6)).boundingBox())!.y
  expect(Math.abs(after - before)).toBeLessThan(5)

  await list.evaluate((element) => element.scrollTo(0, 0))
  await expect(rows).toHaveCount(43)
  expect(new Set(await rows.allTextContents()).size).toBe(43)

  // The user lets the character rephrase an old message, but the response is lost. To find the new text, the app has
  // to load the old messages again.
  await service.setNextReply({ file: 'chat.php', action: 'rephrase_message', lose: true })
  await button(rows.nth(2), '重新编辑').tap()
  await button(page, '确认重说').tap()
  await expect(page.getByText('已重新编辑')).toBeVisible()
})

test('the user can search for a moment in the life of the character (选择时刻) and continue the chat from that moment', async ({
  page,
  service,
}) => {
  await openKnown(page, service, 1)
  const panel = page.getByRole('dialog', { name: '选择时刻' })
  await service.setNextReply({ file: 'chat.php', action: 'list_moments', held: true })
  const late = page.waitForResponse(/list_moments.*keyword=&/)
  await button(page, '选择时刻').tap()
  await panel.getByPlaceholder('搜索').pressSequentially('渡船', { delay: 40 })
  await expect(panel.getByText('最后一班渡船', { exact: true })).toBeVisible()
  await service.release()
  await late
  await expect(panel.getByText('借来的伞', { exact: true })).toBeHidden()

  await panel.getByRole('tab', { name: '动态时刻' }).tap()
  await panel.getByPlaceholder('搜索').fill('')
  const memory = panel.getByText('今天渡口没有客人', { exact: true }).first()
  await service.setNextReply({
    file: 'chat.php',
    action: 'switch_moment',
    body: { code: 403, msg: '暂不可用' },
  })
  await memory.tap()
  await button(notice(page, '暂不可用'), '我知道了').tap()
  await service.setNextReply({ file: 'chat.php', action: 'switch_moment', ...errorAfterSuccess })
  await memory.tap()
  await expect(page.getByText('已切换至：今天渡口没有客人')).toBeVisible()
  await expect(panel).toBeHidden()
  const label = page.getByText('来自动态：今天渡口没有客人')
  await expect(label).toBeVisible()

  // The user goes back to everyday chat (日常闲聊). The service confirms this, but its reply contains no data.
  await service.setNextReply({ file: 'chat.php', action: 'switch_moment', lose: true, body: { code: 200 } })
  await label.tap()
  await panel.getByText('日常闲聊', { exact: true }).tap()
  await expect(page.getByText('已切换至：日常闲聊')).toBeVisible()
  await expect(label).toBeHidden()

  // The user chooses a memory (时刻) for the chat. The service replies with an error, and the app cannot find out
  // whether the choice was saved. The user can still go back to everyday chat.
  await service.setNextReply({ file: 'chat.php', action: 'switch_moment', ...errorAfterSuccess })
  await service.setNextReply({ file: 'chat.php', action: 'get_or_create_session', drop: true })
  await button(page, '选择时刻').tap()
  await memory.tap()
  await button(notice(page, '暂时无法确认结果'), '我知道了').tap()
  await panel.getByText('日常闲聊', { exact: true }).tap()
  await expect(panel).toBeHidden()
  expect(await service.get('chats.1.moment_type')).toBe('none')
})

test('after a suggested quick reply, the text that the user had typed before returns to the input field', async ({
  page,
  service,
}) => {
  await freezeAnimations(page)
  await open(page, 2)
  await field(page).fill('我想说')
  const suggest = async () => {
    // The second tap must not choose a reply from the list that the first tap has opened.
    await page.getByRole('button', { name: '快捷回复' }).dblclick()
    await page.getByRole('listitem').first().getByRole('button').tap()
  }
  await suggest()
  await expect(notice(page, '字包扣费说明')).toBeVisible()
  await page.reload()
  await expect(field(page)).toHaveValue('我想说')
  await suggest()
  await button(notice(page, '字包扣费说明'), '取消').tap()
  await expect(field(page)).toHaveValue('我想说')
  await suggest()
  await button(notice(page, '字包扣费说明'), '确认发送').tap()
  await expect(page.getByRole('article')).toHaveCount(5)
  await expect(field(page)).toHaveValue('我想说')

  const busy = { status: 500, body: { code: 500, msg: '服务繁忙' } }
  await service.setNextReply({ file: 'chat.php', action: 'send_message', ...busy })
  await suggest()
  await button(notice(page, '字包扣费说明'), '确认发送').tap()
  await button(notice(page, '服务繁忙'), '我知道了').tap()
  await expect(field(page)).toHaveValue('我想说')
  expect(await service.requests('chat.php', 'send_message')).toHaveLength(2)
})

test('the picture that was picked last is sent, even if the user has to log in again first', async ({
  page,
  service,
}) => {
  await openKnown(page, service)
  const taken: string[] = []
  page.on('response', async (reply) => {
    if (reply.url().includes('upload_image') && reply.ok()) taken.push((await reply.json()).data.url)
  })
  const sent = async () => (await service.requests('chat.php', 'send_message')).at(-1)!.body
  await service.setNextReply({ file: 'chat.php', action: 'upload_image', held: true })
  await pickPicture(page, 'first.jpg')
  await expect.poll(() => service.requests('chat.php', 'upload_image')).toHaveLength(1)
  await pickPicture(page, 'second.jpg')
  await expect.poll(() => taken.length).toBe(1)
  await service.release()
  await expect.poll(() => taken.length).toBe(2)
  await button(page, '发送').tap()
  await expect(page.getByRole('article')).toHaveCount(5)
  expect(JSON.parse((await sent()).extra)).toMatchObject({
    image_url: taken[0],
    caption: '[用户发送了一张图片]',
  })

  await expireLogin(page, service)
  await pickPicture(page, 'third.jpg')
  await logIn(page)
  await expect(button(page, '移除图片')).toBeVisible()
  await say(page, '第三张')
  await expect(row(page, '第三张')).toBeVisible()
  await expect.poll(async () => (await sent()).content).toBe(taken[2])
})

test('the typed wish for how a character should rephrase a reply is kept until the new reply has arrived', async ({
  page,
  service,
}) => {
  await openKnown(page, service)
  const reply = page.getByRole('article').last()
  const text = (await reply.textContent())!
  const idea = page.getByPlaceholder('例如：语气再傲娇一点')
  await button(reply, '重新编辑').tap()
  await idea.fill('短一点')
  await service.setNextReply({ file: 'chat.php', action: 'rephrase_message', body: { code: 200, data: {} } })
  await button(page, '确认重说').tap()
  await button(notice(page, '重说失败，请重试'), '我知道了').tap()
  await expect(reply).toHaveText(text)
  await button(reply, '重新编辑').tap()
  await expect(idea).toHaveValue('短一点')
  await idea.fill('长一点')
  await page.goBack()
  await expect(idea).toBeHidden()
  await page.reload()
  await button(reply, '重新编辑').tap()
  await expect(idea).toHaveValue('长一点')

  // The rephrased reply arrives after the user has left the chat.
  await service.setNextReply({ file: 'chat.php', action: 'rephrase_message', held: true })
  const answered = page.waitForResponse(/rephrase_message/)
  await button(page, '确认重说').tap()
  await expect(page.getByText('等待角色重新回复')).toBeVisible()
  await page.goto('/#/pages/index/index')
  await expect(field(page)).toBeHidden()
  await service.release()
  await answered
  await open(page, 2)
  await expect(reply).not.toHaveText(text)
  await button(reply, '重新编辑').tap()
  await expect(idea).toHaveValue('')
})

test('HTML in the reply of a character is shown as text, and an empty reply is reported', async ({
  page,
  service,
}) => {
  await openKnown(page, service)
  const reply = (content: string) =>
    service.setNextReply({
      file: 'chat.php',
      action: 'send_message',
      body: {
        code: 200,
        data: { character_message: { id: 9001, role: 'character', type: 'text', content } },
      },
    })
  await reply('「<img src=x onerror=alert(1)> & 灯」')
  await say(page, '写了什么？')
  await expect(row(page, '「<img src=x onerror=alert(1)> & 灯」')).toBeVisible()
  await reply(' ')
  await say(page, '然后呢？')
  await expect(page.getByText('对方暂时没有回复，请稍后再试')).toBeVisible()
})

test('opening a chat with a deleted character shows why it fails', async ({ page, service }) => {
  await service.set('ocCharacters.2', undefined)
  await page.goto('/#/pages/chat/chat?id=2')
  await button(notice(page, '角色不存在或已被删除'), '我知道了').tap()
  await expect(page.getByRole('main')).toContainText('角色不存在或已被删除')
  await expect(button(page, '加载失败，点击重试')).toBeHidden()
})
