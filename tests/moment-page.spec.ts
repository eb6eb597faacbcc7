import type { Page } from '@playwright/test'
import { logIn } from './log-in'
import { button, expect, signIn, test } from './scene'

const file = 'moments.php'
const open = (page: Page, id: number | string) => page.goto(`/#/pages/moment-detail/moment-detail?id=${id}`)
const sheet = (page: Page) => page.getByRole('dialog', { name: '评论' })
const notice = (page: Page, text: string) => page.getByRole('dialog').filter({ hasText: text })

test('deleting a comment also deletes its replies, and a report that could not be sent can be sent again', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page, 1)
  await button(page, '💬 7').tap()
  const own = sheet(page).getByRole('article').filter({ hasText: '下次我带一坛酒来' }).first()
  await own.getByRole('button', { name: '删除' }).first().tap()
  await notice(page, '确定删除这条评论吗？').getByRole('button', { name: '确定' }).tap()
  await expect(own).toBeHidden()
  await expect(page.getByText('💬 4')).toBeVisible()

  const other = sheet(page).getByRole('button', { name: '举报' }).first()
  const reason = page.getByRole('textbox', { name: '举报原因' })
  await other.tap()
  await reason.fill('刷屏')
  await service.setNextReply({ file, action: 'report_comment', drop: true })
  await button(page, '确定').tap()
  await notice(page, '举报失败').getByRole('button').tap()
  await expect(page.getByText('举报成功')).toBeHidden()
  await other.tap()
  await expect(reason).toHaveValue('刷屏')
  await reason.fill('  ')
  await button(page, '确定').tap()
  await expect(page.getByText('举报成功')).toBeVisible()
  expect((await service.requests(file, 'report_comment')).map(({ body }) => body.reason)).toEqual([
    '刷屏',
    '内容不当',
  ])
})

test('a guest returns to the comments after the login, and a double tap likes a comment only once', async ({
  page,
  service,
}) => {
  await open(page, 1)
  await button(page, '💬 7').tap()
  const heart = sheet(page).getByRole('button', { name: /^点赞/ }).first()
  await heart.tap()
  await notice(page, '请先登录').getByRole('button', { name: '确定' }).tap()
  await logIn(page)
  // Both clicks happen before the app can react to the first one.
  await heart.evaluate((element: HTMLElement) => [element.click(), element.click()])
  await expect(heart).toHaveAttribute('aria-pressed', 'true')
  expect(await service.requests(file, 'like_comment')).toHaveLength(1)
})

test('from a post (动态) by a character, the user can open the chat with the character and its page, even if the service sends no details about it', async ({
  page,
  service,
}) => {
  const moment = {
    id: 5,
    character_id: 4,
    character_name: '老船工',
    content: '船修好了。',
    created_at: 1766500000,
  }
  await service.setNextReply({ file, action: 'get_by_id', body: { code: 200, data: { moment } } })
  await open(page, 5)
  await expect(page.getByText('船修好了。')).toBeVisible()
  await page.getByRole('button', { name: /和 TA 聊聊这条动态/ }).tap()
  await expect(page).toHaveURL(/chat\?id=4&source=moment&source_id=5$/)
  await notice(page, '请先登录').getByRole('button', { name: '取消' }).tap()
  await page.goBack()
  await page.getByRole('button', { name: '老船工' }).tap()
  await expect(page).toHaveURL(/character-detail\?id=4$/)
})

test('if a post (动态) cannot be shown, its page says why, and offers a retry if the connection was lost', async ({
  page,
  service,
}) => {
  await open(page, '')
  await expect(page.getByText('缺少动态ID')).toBeVisible()
  expect(await service.requests(file, 'get_by_id')).toHaveLength(0)
  await open(page, 9999)
  await expect(page.getByText('动态不存在或已被删除')).toBeVisible()
  await expect(button(page, '重新加载')).toBeHidden()
  await service.setNextReply({ file, action: 'get_by_id', drop: true, times: 4 })
  await open(page, 1)
  await expect(page.getByText('加载失败')).toBeVisible()
  await service.reset()
  await button(page, '重新加载').tap()
  await expect(button(page, '💬 7')).toBeVisible()
})
