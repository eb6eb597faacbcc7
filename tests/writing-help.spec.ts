import type { Page } from '@playwright/test'
import { expect, signIn, test, type Service } from './scene'

const file = 'writing_community.php'
const community = (page: Page) => page.frameLocator('iframe[title=创作社区]')
const button = (page: Page, name: string | RegExp) =>
  community(page).getByRole('button', { name, exact: true })
const sheet = (page: Page, name: string) => community(page).getByRole('dialog', { name })
const answers = (page: Page) => community(page).getByRole('article').filter({ hasText: '回复' })

async function open(page: Page, service: Service, route: string) {
  await signIn(page, service)
  await page.goto(`/#/pages/webview/webview?community=${encodeURIComponent(route)}`)
}

test('a user can object if the bounty of a request for help is going to be returned to its author', async ({
  page,
  service,
}) => {
  await open(page, service, '/writing/help?post=35')
  const text = (words: string) => community(page).getByText(words, { exact: true })
  await expect(text('拟处理结果')).toBeVisible()
  await expect(text('平台拟退回赏金')).toBeVisible()
  await button(page, '更多操作').tap()
  await button(page, '提交异议').tap()
  const objection = sheet(page, '提交异议')
  await objection.getByRole('textbox').fill('第二个回答说的正是这件事。')
  await objection.getByRole('button', { name: '提交异议' }).tap()
  await expect(text('异议已提交')).toBeVisible()
  await expect(text('平台复核中')).toBeVisible()
  await button(page, '更多操作').tap()
  await expect(button(page, '举报求助')).toBeVisible()
  await expect(button(page, '提交异议')).toBeHidden()
})

test('an unfinished answer is still there after a tap outside, a tap on ✕, Back and a restart, and when it is sent, it appears only once, even if the reply of the service was lost', async ({
  page,
  service,
}) => {
  await open(page, service, '/writing/help')
  const request = button(page, /求一个古代船运的靠谱参考/)
  await request.tap()
  const answer = sheet(page, '写回答')
  await button(page, '写回答').tap()
  await expect(answer.getByRole('textbox')).toBeFocused()
  await answer.getByRole('textbox').fill('漕船吃水三尺六寸，载重四百石。')
  await page.touchscreen.tap(195, 60)
  await expect(answer).toBeHidden()
  await button(page, '写回答').tap()
  await answer.getByRole('button', { name: '关闭' }).tap()
  await expect(answer).toBeHidden()
  await page.goBack()
  await expect(request).toBeVisible()
  await page.goto('about:blank')
  await open(page, service, '/writing/help')
  await request.tap()
  await button(page, '写回答').tap()
  await expect(answer.getByRole('textbox')).toHaveValue('漕船吃水三尺六寸，载重四百石。')

  await service.setNextReply({ file, action: 'reply', lose: true })
  await answer.getByRole('button', { name: '提交回答' }).evaluate((send: HTMLElement) => {
    send.click()
    send.click()
  })
  await expect(community(page).getByText('回答已提交')).toBeVisible()
  await expect(answer).toBeHidden()
  const own = answers(page).filter({ hasText: '漕船吃水' })
  await expect(own).toHaveCount(1)

  await own.getByRole('button', { name: '回复' }).tap()
  await sheet(page, '写回复').getByRole('textbox').fill('出处是《漕船志》。')
  await sheet(page, '写回复').getByRole('button', { name: '发送回复' }).tap()
  await expect(community(page).getByText('回复已提交')).toBeVisible()
  await expect(own.getByRole('article')).toContainText('出处是《漕船志》。')
  await page.goBack()
  await expect(request).toContainText('7 条回答')
  await request.tap()
  await button(page, '写回答').tap()
  await expect(answer.getByRole('textbox')).toHaveValue('')
})

test('the author of a request for help can choose the best answer, even if the connection fails before the service confirms the choice', async ({
  page,
  service,
}) => {
  await open(page, service, '/writing/help?post=41')
  await service.setNextReply({ file, action: 'choose', lose: true })
  const best = answers(page).nth(1)
  await expect(button(page, '写回答')).toBeHidden()
  await best.getByRole('button', { name: '选为最佳' }).first().tap()
  await expect(community(page).getByText('已提交拟选结果')).toBeVisible()
  await expect(best).toContainText('拟选最佳')
  await expect(button(page, '选为最佳')).toHaveCount(0)
})

test('a user who is not allowed to post sees why, and can still reply to an answer', async ({
  page,
  service,
}) => {
  await service.set('restrictions.1.publish', { reason: '转载他人稿件', expires_at: '' })
  await open(page, service, '/writing/help?post=6')
  await button(page, '写回答').tap()
  const notice = community(page).getByText('暂时无法发布内容。原因：转载他人稿件')
  await expect(notice).toBeVisible()
  await sheet(page, '写回答').getByRole('textbox').fill('漕船吃水三尺六寸。')
  await expect(button(page, '提交回答')).toBeDisabled()
  await button(page, '取消').tap()
  await button(page, '回复').first().tap()
  await sheet(page, '写回复').getByRole('textbox').fill('出处呢？')
  await expect(button(page, '发送回复')).toBeEnabled()
  await expect(notice).toBeHidden()
})

test('a user who shows only the free requests for help, opens one and goes back still sees only the free ones', async ({
  page,
  service,
}) => {
  await open(page, service, '/writing/help')
  const rows = community(page).getByRole('list', { name: '求助列表' }).getByRole('listitem')
  await rows.first().waitFor()
  await service.setNextReply({ file, action: 'list', drop: true })
  await community(page).getByRole('radio', { name: '免费求助' }).tap()
  await button(page, '重试').tap()
  await expect(rows).toHaveText(Array.from({ length: 5 }, () => /免费求助/))
  await rows.last().getByRole('button').tap()
  await expect(community(page).getByText('回答与补充')).toBeVisible()
  await page.goBack()
  await expect(rows).toHaveCount(5)
  await expect(community(page).getByRole('radio', { name: '免费求助' })).toBeChecked()
})

test('a link to an answer scrolls to it, even if a picture above it fails to load', async ({
  page,
  service,
  context,
}) => {
  const replies = Object.values<{ id: number; post_id: number }>(await service.get('postReplies'))
  const { id } = replies.filter(({ post_id }) => post_id === 22).at(-1)!
  await context.route(/post_image/, (route) => route.abort())
  await open(page, service, `/writing/help?post=22&reply=${id}`)
  await expect(community(page).locator(`#writing-reply-${id}`)).toBeInViewport({ ratio: 1 })
})
