import type { Page } from '@playwright/test'
import { expect, signIn, test } from './scene'

const rows = (page: Page) =>
  page.locator('[data-page="pages/message-center/message-center"] li').filter({ visible: true })
const unread = (page: Page) => rows(page).filter({ has: page.getByLabel('未读', { exact: true }) })
const filter = (page: Page, name: string) => page.getByRole('tab', { name })
const bell = (page: Page) => page.getByRole('button', { name: '消息中心', exact: true })
const tabBar = (page: Page) => page.getByRole('navigation', { name: '主导航' })

test('reading a message lowers all unread counts at once; a message about a new follower opens nothing', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.fill({ kind: 'messages', count: 100 })
  await page.goto('/#/pages/profile/profile')
  await expect(tabBar(page)).toContainText('99+')
  await expect(bell(page)).toHaveText('99+')

  await bell(page).tap()
  await expect(filter(page, '未读')).toHaveText('未读100')
  await rows(page).filter({ hasText: '开始关注你了~' }).first().tap()
  const comment = rows(page).filter({ hasText: '评论了你的故事' }).first()
  const text = await comment.locator('.message__content').innerText()
  await comment.tap()
  await expect(page).toHaveURL(/article-detail\?id=\d+&comment=\d+$/)
  await expect(page.getByRole('article').getByText(text)).toBeInViewport()

  await page.goBack()
  await expect(filter(page, '未读')).toHaveText('未读99')
  await expect(unread(page)).toHaveCount(19)
  await page.goBack()
  await expect(bell(page)).toHaveText('99')
  await expect(tabBar(page)).toContainText(/99(?!\+)/)

  await bell(page).tap()
  await expect(unread(page)).toHaveCount(19)
  await page.getByRole('button', { name: '全部已读' }).tap()
  await expect(filter(page, '未读')).toHaveText('未读')
  await expect(unread(page)).toHaveCount(0)
  await page.goBack()
  await expect(bell(page)).toHaveText('')
  await expect(tabBar(page)).not.toContainText('99')
})

test('late messages for an earlier filter do not replace those of the current one, and messages that failed to load can be retried', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.fill({ kind: 'messages', count: 45 })
  await service.set('notifications.45.is_read', 1)
  await service.setNextReply({ file: 'index.php', action: 'get_notifications', held: true })
  const late = page.waitForResponse(/get_notifications/)
  await page.goto('/#/pages/message-center/message-center')
  await filter(page, '未读').tap()
  await expect(unread(page)).toHaveCount(20)
  await service.release()
  await late
  await expect(rows(page)).toHaveCount(20)

  await service.setNextReply({ file: 'index.php', action: 'get_notifications', status: 500 })
  await rows(page).last().scrollIntoViewIfNeeded()
  await page.getByRole('button', { name: '加载失败，点击重试' }).tap()
  await expect(rows(page)).toHaveCount(40)
  await rows(page).last().scrollIntoViewIfNeeded()
  await expect(page.getByText('没有更多消息了')).toBeVisible()
  await expect(unread(page)).toHaveCount(44)

  await service.setNextReply({ file: 'index.php', action: 'get_notifications', drop: true })
  await filter(page, '已读').tap()
  await page.getByRole('button', { name: '加载失败，点击重试' }).tap()
  await expect(rows(page)).toHaveCount(1)
})

for (const [kind, fields] of [
  ['message of the system', {}],
  ['comment on a character', { type: 'comment', target_type: 'character', target_id: 1 }],
] as const)
  test(`a long ${kind} can be read to its end in the list of messages, because it opens nothing`, async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    const content = `您的签约申请未通过。${'原因：作品字数不足。'.repeat(12)}`
    const message = { ...(await service.get('notifications.45')), ...fields, id: 48, content }
    await service.set('notifications.48', message)
    await page.goto('/#/pages/message-center/message-center')
    const text = page.getByText(content, { exact: true })
    await expect(text).toBeVisible()
    expect(await text.evaluate(({ scrollHeight, clientHeight }) => scrollHeight <= clientHeight)).toBe(true)
  })
