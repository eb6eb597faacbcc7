import type { Page } from '@playwright/test'
import { button, expect, signIn, test } from './scene'

const file = 'character_creator.php'
const notice = (page: Page, text: string) => page.getByRole('dialog').filter({ hasText: text })
const open = (page: Page, id: number) => page.goto(`/#/pages/character-detail/character-detail?id=${id}`)
const ground = (page: Page) =>
  page.getByRole('main').evaluate((main) => getComputedStyle(main).getPropertyValue('--cd-bg'))

test('the page of a character takes its colours from the portrait, and opens even if the portrait fails to load', async ({
  page,
  service,
}) => {
  const colours = new Set<string>()
  for (const [id, name] of [
    [1, '沈渡'],
    [2, '苏晴'],
  ] as const) {
    await open(page, id)
    await expect(page.getByRole('heading', { name })).toBeVisible()
    colours.add(await ground(page))
  }
  await service.set('ocCharacters.4.portrait_thumb_url', '/uploads/gone.png')
  await open(page, 4)
  await expect(page.getByRole('heading', { name: '老船工' })).toBeVisible()
  expect(await ground(page)).toBe('rgb(90, 60, 22)')
  expect(colours.add(await ground(page)).size).toBe(3)
})

test('liking a character changes nothing if the service refuses it, and is not sent again if the reply was lost', async ({
  page,
  service,
}) => {
  await signIn(page, service, '13900000000')
  await service.set('ocCharacters.4.like_count', 41)
  await open(page, 4)
  const like = button(page, '点赞')
  await service.setNextReply({
    file,
    action: 'toggle_character_like',
    body: { code: 429, msg: '点赞太频繁了' },
  })
  await like.tap()
  await expect(page.getByText('点赞太频繁了')).toBeVisible()
  await expect(like).toHaveText('41')
  await expect(like).toHaveAttribute('aria-pressed', 'false')

  await service.setNextReply({ file, action: 'toggle_character_like', lose: true })
  await like.tap()
  await expect(like).toHaveText('42')
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  expect(await service.requests(file, 'toggle_character_like')).toHaveLength(2)
})

test('a user who shares a character twice on one day is counted once', async ({ page, service, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await signIn(page, service)
  await open(page, 1)
  for (const [said, count] of [
    ['已复制分享内容', '1'],
    ['已复制分享内容（今日已分享过）', '1'],
  ] as const) {
    await button(page, '分享').tap()
    await button(page, '复制分享文案').tap()
    await expect(page.getByText(said, { exact: true })).toBeVisible()
    await expect(button(page, '分享')).toHaveText(count)
    await expect(page.getByRole('dialog', { name: '分享精彩角色' })).toBeHidden()
  }
  const text = await page.evaluate(() => navigator.clipboard.readText())
  expect(text).toContain(`《沈渡》\n\n✨ 点击查看：${service.origin}/#/character/1\n\n`)
})

test('a guest can share a character without logging in', async ({ page, service, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await open(page, 1)
  await button(page, '分享').tap()
  await button(page, '复制分享文案').tap()
  await expect(page.getByText('已复制分享内容', { exact: true })).toBeVisible()
  expect(await service.requests(file, 'record_character_share')).toEqual([])
})

test('a chat with a character needs a login, opens only once after a double tap, and leads back to the page of the character', async ({
  page,
  service,
}) => {
  await open(page, 1)
  const chat = page.getByRole('button', { name: '开始对话' })
  await chat.tap()
  await notice(page, '请先登录后再和角色对话，是否前往登录？').getByRole('button', { name: '取消' }).tap()

  await signIn(page, service)
  await page.reload()
  // A double tap that is faster than the app can react.
  await chat.evaluate((card: HTMLElement) => [card.click(), card.click()])
  await expect(page).toHaveURL(/chat\?id=1&source=start$/)
  await service.setNextReply({ file, action: 'get_character_detail', drop: true })
  await page.goBack()
  await expect(chat).toBeVisible()
  await expect(page).toHaveURL(/character-detail\?id=1$/)
})

test('a creator publishes and deletes a character, and the page of a deleted character says so', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page, 3)
  await button(page, '角色设置').tap()
  await button(page, '转为共创发布').tap()
  const isCovered = (tab: Element) => {
    const { x, y } = tab.getBoundingClientRect()
    return !tab.contains(document.elementFromPoint(x + 9, y + 9))
  }
  await expect.poll(() => page.getByRole('tab', { name: '资料档案' }).evaluate(isCovered)).toBe(true)
  await page.getByRole('checkbox').check()
  await button(page, '同意并继续').tap()
  await expect(page.getByText('已转为共创发布')).toBeVisible()
  expect(await service.get('ocCharacters.3.publish_type')).toBe('co_create')

  await button(page, '角色设置').tap()
  await expect(button(page, '转为共创发布')).toBeHidden()
  await service.setNextReply({ file, action: 'delete_character', lose: true })
  await button(page, '删除角色').tap()
  await notice(page, '删除后该角色将不再出现').getByRole('button', { name: '确定' }).tap()
  await notice(page, '删除成功').getByRole('button').tap()
  await expect(page).toHaveURL(/index\/index/)

  await open(page, 1)
  await page.getByRole('button', { name: '角色故事' }).tap()
  await expect(page).toHaveURL(/character-stories/)
  await service.set('ocCharacters.1', undefined)
  await page.goBack()
  await expect(page.getByText('角色不存在或已被删除')).toBeVisible()
  await expect(button(page, '重新加载')).toBeVisible()
})

test('a character that the service still returns, but marks as deleted, counts as deleted', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page, 3)
  await button(page, '角色设置').tap()
  await service.setNextReply({ file, action: 'delete_character', lose: true })
  const character = { id: 3, name: '阿迟', is_deleted: '1' }
  await service.setNextReply({
    file,
    action: 'get_character_detail',
    body: { code: 200, data: { character } },
  })
  await button(page, '删除角色').tap()
  await notice(page, '删除后该角色将不再出现').getByRole('button', { name: '确定' }).tap()
  await expect(notice(page, '删除成功')).toBeVisible()
})

test('a guest can open the location in a post (动态) of a character, even if the service sends no character id', async ({
  page,
  service,
}) => {
  const detail = { code: 200, data: { character: { name: '老船工' } } }
  await service.setNextReply({ file, action: 'get_character_detail', body: detail })
  const place = { location_text: '旧渡口', location_link: 'https://elsewhere.example/ferry' }
  const list = [{ id: 5, content: '船修好了。', ...place }]
  await service.setNextReply({
    file: 'moments.php',
    action: 'list_by_character',
    body: { code: 200, data: { list } },
  })
  await open(page, 4)
  await page.getByRole('tab', { name: '动态说说' }).tap()
  await page.getByRole('button', { name: '旧渡口' }).tap()
  await expect(page).toHaveURL(/webview\/webview/)
  const [{ url }] = await service.requests('moments.php', 'list_by_character')
  expect(url).toContain('character_id=4')
})

test('all moments of a character can be read, with the first comments on each', async ({ page, service }) => {
  await signIn(page, service)
  await open(page, 1)
  await page.getByRole('tab', { name: '动态说说' }).tap()
  const moments = page.getByRole('article')
  await expect(moments).toHaveCount(10)
  const asked = async () => (await service.requests('moments.php', 'list_by_character')).length
  expect(await asked()).toBe(1)
  await page.getByRole('tab', { name: '动态说说' }).tap()
  await expect.poll(asked).toBe(2)
  const discussed = moments.filter({ hasText: '查看全部 5 条评论' }).first()
  await expect(discussed.locator('.moment__comment')).toHaveCount(3)

  await service.setNextReply({ file: 'moments.php', action: 'like_moment', lose: true })
  const like = discussed.getByRole('button', { name: /^❤/ })
  const likes = Number((await like.textContent())!.replace(/\D/g, ''))
  await like.tap()
  await expect(like).toHaveText(`❤ ${likes + 1}`)

  await moments.last().scrollIntoViewIfNeeded()
  await page.mouse.wheel(0, 9000)
  await expect(moments).toHaveCount(12)
  await expect(page.getByText('没有更多了')).toBeVisible()
})

test('a new comment counts for its own post (动态), even if the user has opened the comments on another post meanwhile', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page, 1)
  await page.getByRole('tab', { name: '动态说说' }).tap()
  const counts = page.getByRole('button', { name: /^💬/ })
  const asked = () => service.requests('moments.php', 'get_comments')
  await expect.poll(asked).toHaveLength(10)
  const [first, second] = await counts.allTextContents()
  await counts.first().tap()
  const sheet = page.getByRole('dialog', { name: '评论', exact: true })
  await expect(sheet.getByRole('article').first()).toBeVisible()

  // The comment is saved, but the list that contains it arrives late.
  await service.setNextReply({ file: 'moments.php', action: 'get_comments', held: true })
  await sheet.getByRole('textbox').fill('灯还亮着')
  await sheet.getByRole('button', { name: '发送' }).tap()
  await expect.poll(asked).toHaveLength(12)
  await page.goBack()
  await counts.nth(1).tap()
  await expect(sheet.getByRole('article').first()).toBeVisible()
  await service.release()
  await expect(counts.first()).toHaveText(`💬 ${Number(first!.replace(/\D/g, '')) + 1}`)
  await expect(counts.nth(1)).toHaveText(second!)
})
