import type { Page } from '@playwright/test'
import { test as hosted } from './hosted'
import { logIn } from './log-in'
import { button, expireLogin, expect, signIn, test } from './scene'

const sheet = (page: Page) => page.getByRole('dialog', { name: '评论', exact: true })
const comments = (page: Page) => sheet(page).locator('article:not(article article)')
const notice = (page: Page, text: string) => page.getByRole('dialog').filter({ hasText: text }).last()

async function openWorld(page: Page) {
  await page.goto('/#/pages/world-detail/world-detail?id=1')
  await button(page, '评论').tap()
}

test('a deleted comment leaves a note in its place, and a double tap lowers the comment count only once', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openWorld(page)
  const own = comments(page).first()
  await expect(button(page, '评论')).toHaveText('110')
  await own.getByRole('button', { name: '展开回复' }).tap()
  await expect(own.getByRole('article')).toHaveCount(2)
  await own.getByRole('button', { name: '加载更多回复' }).tap()
  await expect(own.getByRole('article')).toHaveCount(3)

  // The second tap comes before the confirmation dialog has opened.
  const remove = own.getByRole('button', { name: '删除' }).first()
  await remove.evaluate((button: HTMLElement) => [button.click(), button.click()])
  await notice(page, '确定要删除这条评论吗？').getByRole('button', { name: '确定' }).tap()
  await expect(own).toContainText('该评论已删除')
  await expect(own.getByRole('button')).toHaveCount(0)
  await expect(sheet(page).getByText('45', { exact: true })).toBeVisible()
  await sheet(page).getByRole('button', { name: '关闭' }).tap()
  await expect(button(page, '评论')).toHaveText('106')
  expect(await service.requests('worldview.php', 'delete_my_worldview_comment')).toHaveLength(1)
})

test('a comment stays in the input field until the service has saved it, even if the login expires', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openWorld(page)
  const field = sheet(page).getByRole('textbox')
  const send = sheet(page).getByRole('button', { name: '发送' })
  const thread = comments(page).first()
  await thread.getByRole('button', { name: '展开回复' }).tap()
  await thread.getByRole('article').first().getByRole('button', { name: '回复' }).tap()
  await field.fill('雾里的灯，\n是守渡人点的。')

  // Waits for the relationships, which the page loads last. Otherwise one of the page's own requests might notice the
  // expired login before the user's tap does.
  await expect.poll(() => service.requests('worldview.php', 'get_world_relationships')).toHaveLength(1)
  await expireLogin(page, service)
  await send.tap()
  await logIn(page)
  await expect(field).toHaveValue('雾里的灯，\n是守渡人点的。')

  await service.setNextReply({ file: 'worldview.php', action: 'add_worldview_comment', drop: true })
  await send.tap()
  await notice(page, '网络错误，请稍后重试').getByRole('button', { name: '我知道了' }).tap()
  await page.goBack()
  await expect(sheet(page)).toBeHidden()
  await button(page, '评论').tap()
  await expect(field).toHaveValue('雾里的灯，\n是守渡人点的。')

  await send.tap()
  await expect(field).toHaveValue('')
  await expect(thread.getByRole('button', { name: '展开回复' })).toBeVisible()
  const { content, parent_id } = (await service.requests('worldview.php', 'add_worldview_comment')).at(
    -1,
  )!.body
  expect(content).toMatch(/^@.+：雾里的灯，\n是守渡人点的。$/)
  expect((await service.get(`comments.${parent_id}`)).parent_id).toBe(0)
})

test('a user is told if a new comment on a world has to be reviewed before it is shown', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openWorld(page)
  const body = { code: 200, data: { status: 0 } }
  await service.setNextReply({ file: 'worldview.php', action: 'add_worldview_comment', body })
  await sheet(page).getByRole('textbox').fill('雾里的灯')
  await sheet(page).getByRole('button', { name: '发送' }).tap()
  await expect(notice(page, '评论已提交，正在审核中')).toBeVisible()
})

test('a comment that was saved while the app was closing does not return to the input field', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openWorld(page)
  await expect(comments(page).first()).toBeVisible()
  const field = sheet(page).getByRole('textbox')
  const add = { file: 'worldview.php', action: 'add_worldview_comment' }
  await service.setNextReply({ ...add, lose: true, held: true })
  await field.fill('渡口的灯还亮着')
  await sheet(page).getByRole('button', { name: '发送' }).tap()
  await expect.poll(() => service.requests(add.file, add.action)).toHaveLength(1)
  await page.goto('about:blank')
  await openWorld(page)
  await expect(comments(page).first()).toContainText('渡口的灯还亮着')
  await expect(field).toHaveValue('')
})

test('if the connection breaks before a reply is sent, its text stays, even if the user has sent the same text to somebody else before', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const thread = comments(page).first()
  const field = sheet(page).getByRole('textbox')
  const thank = async (reply: number) => {
    await openWorld(page)
    await thread.getByRole('button', { name: '展开回复' }).tap()
    await thread.getByRole('article').nth(reply).getByRole('button', { name: '回复' }).tap()
    await field.fill('谢谢')
    await sheet(page).getByRole('button', { name: '发送' }).tap()
  }
  await thank(0)
  await expect(field).toHaveValue('')

  // After a restart, the app has not loaded the first 谢谢, which is on the last page of the thread.
  await page.goto('about:blank')
  await service.setNextReply({ file: 'worldview.php', action: 'add_worldview_comment', drop: true })
  await thank(1)
  await notice(page, '网络错误，请稍后重试').getByRole('button', { name: '我知道了' }).tap()
  await expect(field).toHaveValue('谢谢')
})

hosted(
  'all 60 replies to a comment can be opened, and a refused deletion removes none',
  async ({ page, service }) => {
    await signIn(page, service)
    await page.goto('/#/pages/comments/comments?type=moment&id=2')
    await button(page, '共 100 条').tap()
    const busy = comments(page).first()
    await busy.getByRole('button', { name: '展开 58 条回复' }).tap()
    await busy.getByRole('button', { name: '展开 10 条回复' }).tap()
    await expect(busy.getByRole('article')).toHaveCount(60)

    const own = busy.getByRole('article').filter({ hasText: '删除' }).first()
    const refusal = { code: 403, msg: '活动期间不能删除评论' }
    await service.setNextReply({ file: 'moments.php', action: 'delete_my_comment', body: refusal })
    for (const answer of [refusal.msg, '']) {
      await own.getByRole('button', { name: '删除' }).tap()
      await notice(page, '确定要删除这条评论吗？').getByRole('button', { name: '确定' }).tap()
      if (!answer) continue
      await notice(page, answer).getByRole('button', { name: '我知道了' }).tap()
      await expect(busy.getByRole('article')).toHaveCount(60)
    }
    await expect(busy.getByRole('article')).toHaveCount(59)
    await expect(sheet(page).getByText('99', { exact: true })).toBeVisible()
  },
)

hosted(
  'each kind of work has its own API call for comments, and a new comment may need a review first',
  async ({ page, service }) => {
    await signIn(page, service)
    for (const [type, file, action, field] of [
      ['character', 'character_creator.php', 'add_character_comment', 'character_id'],
      ['story', 'worldview.php', 'add_story_comment', 'story_id'],
      ['unknown', 'worldview.php', 'add_worldview_comment', 'worldview_id'],
    ]) {
      await page.goto('about:blank')
      await page.goto(`/#/pages/comments/comments?type=${type}&id=1&pending=审核通过后将展示`)
      await button(page, '共 100 条').tap()
      await expect(comments(page).first()).toBeVisible()
      const input = sheet(page).getByPlaceholder('写下你的评论...')
      await service.setNextReply({ file, action, body: { code: 200, data: { status: 0 } } })
      await input.fill('写得真好')
      await input.press('Enter')
      await notice(page, '审核通过后将展示').getByRole('button', { name: '我知道了' }).tap()
      await expect(input).toHaveValue('')
      await expect(sheet(page).getByText('101', { exact: true })).toBeVisible()
      const sent = (await service.requests(file, action)).at(-1)!.body
      expect(sent).toMatchObject({ [field]: '1', content: '写得真好' })
    }
  },
)

test('the reason of a report stays with its comment until the report was sent or the user taps 取消', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openWorld(page)
  const report = sheet(page).getByRole('button', { name: '举报' })
  const reason = page.getByRole('textbox', { name: '举报评论' })
  await report.first().tap()
  await reason.fill('抄袭了我的设定')
  await service.setNextReply({ file: 'worldview.php', action: 'report_worldview_comment', drop: true })
  await button(page, '确定').tap()
  await notice(page, '网络错误，请稍后重试').getByRole('button', { name: '我知道了' }).tap()
  await report.nth(1).tap()
  await expect(reason).toHaveValue('')
  await reason.fill('刷屏')
  await page.goBack()
  await report.first().tap()
  await expect(reason).toHaveValue('抄袭了我的设定')
  await button(page, '取消').tap()
  await report.first().tap()
  await expect(reason).toHaveValue('')
  await page.goBack()
  await report.nth(1).tap()
  await expect(reason).toHaveValue('刷屏')
})
