import type { Page } from '@playwright/test'
import { expect, test } from './scene'

const community = (page: Page) => page.frameLocator('iframe[title=创作社区]')
const calls = (page: Page) => community(page).getByRole('list', { name: '征稿列表' }).getByRole('listitem')
const open = (page: Page, route: string) =>
  page.goto(`/#/pages/webview/webview?community=${encodeURIComponent(route)}`)

test('a link to an ended call for submissions opens the list of ended calls, with the focus on that call', async ({
  page,
}) => {
  await open(page, '/writing/calls?call=30')
  const ended = community(page).getByRole('tab', { name: '已结束' })
  await expect(ended).toHaveAttribute('aria-selected', 'true')
  await expect(calls(page).first()).toContainText('写一个不会说谎的人')
  await expect(calls(page).filter({ hasText: '第一章擂台' })).toBeFocused()
})

test('a linked call for submissions from a later page of the list comes first', async ({ page }) => {
  await open(page, '/writing/calls?call=20')
  await expect(calls(page).first()).toContainText('职场人的逆袭日记')
  await expect(calls(page).first()).toBeFocused()
})

test('the web page of a call for submissions opens over the list, which keeps its scroll position', async ({
  page,
  context,
}) => {
  await context.route('https://example.com/**', (route) =>
    route.fulfill({ contentType: 'text/html; charset=utf-8', body: '<h1>征文细则</h1>' }),
  )
  await open(page, '/writing/calls')
  const callWithoutLink = calls(page).filter({ hasText: '星海拾荒者' })
  await expect(callWithoutLink).toContainText('暂无活动链接')
  await expect(callWithoutLink.getByRole('link')).toBeHidden()

  await calls(page).last().scrollIntoViewIfNeeded()
  await expect.poll(() => calls(page).count()).toBeGreaterThan(10)
  const call = calls(page).nth(11)
  await call.getByRole('link').tap()
  await expect(page.frameLocator('iframe[src*="example.com"]').getByText('征文细则')).toBeVisible()
  await page.goBack()
  await expect(call).toBeInViewport()
})

test('the list of calls for submissions says if none matches the filters, and the filters can be cleared', async ({
  page,
  service,
}) => {
  await open(page, '/writing/calls')
  await community(page).getByLabel('征稿分类').getByRole('button').tap()
  await community(page).getByRole('menuitemradio', { name: '武侠' }).tap()
  await expect(calls(page)).toHaveCount(2)
  await community(page).getByRole('tab', { name: '已结束' }).tap()
  await expect(community(page).getByText('没有符合条件的已结束活动')).toBeVisible()

  await service.setNextReply({ file: 'writing_community.php', action: 'calls', drop: true })
  await community(page).getByRole('button', { name: '清除筛选' }).tap()
  await expect(community(page).getByText('网络连接失败', { exact: true })).toBeVisible()
  await community(page).getByRole('button', { name: '重试' }).tap()
  await expect(calls(page)).toHaveCount(8)
})

test('a link to a deleted call for submissions opens the list without it, and a category stays selected if the service no longer lists it', async ({
  page,
  service,
}) => {
  const emptyPage = {
    items: [],
    has_more: false,
    filters: { platforms: [], categories: ['武侠'] },
    focus: [],
  }
  const emptyReply = { file: 'writing_community.php', action: 'calls', body: { code: 200, data: emptyPage } }
  await service.setNextReply(emptyReply)
  await open(page, '/writing/calls?call=99999')
  await expect(community(page).getByText('没有符合条件的进行中活动')).toBeVisible()

  await community(page).getByLabel('征稿分类').getByRole('button').tap()
  await service.setNextReply({ ...emptyReply, body: { code: 200, data: { ...emptyPage, filters: {} } } })
  await community(page).getByRole('menuitemradio', { name: '武侠' }).tap()
  await expect(community(page).getByText('清除筛选')).toBeVisible()
  await expect(community(page).getByLabel('征稿分类').getByRole('button')).toHaveText('武侠')
})
