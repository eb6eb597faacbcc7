import type { Page } from '@playwright/test'
import { logIn } from './log-in'
import { button, expect, signIn, test } from './scene'

const tab = (page: Page, name: string) => page.getByRole('tab', { name })
const results = (page: Page) => page.locator('[data-page="pages/search/search"] li').filter({ visible: true })

async function search(page: Page, text: string) {
  await page.getByRole('textbox').fill(text)
  await button(page, '搜索').tap()
}

test('if one kind of result fails to load, the others are shown, and a retry adds the missing ones', async ({
  page,
  service,
}) => {
  await page.goto('/#/pages/search/search')
  await expect(page.getByText('热门用户')).toBeVisible()
  await service.setNextReply({ file: 'writing_community.php', action: 'calls', status: 500, times: 2 })
  await search(page, '龙')
  await expect(page.getByText('征稿暂时无法加载')).toBeVisible()
  await expect(page.getByText('养龙人')).toBeVisible()
  const before = await results(page).allTextContents()

  const asked = () => service.requests('writing_community.php', 'calls')
  await button(page, '重试').tap()
  await expect.poll(asked).toHaveLength(2)
  await button(page, '重试').tap()
  await expect(page.getByText('龙鳞奖·东方幻想长篇征集')).toBeVisible()
  await expect(page.getByText('征稿暂时无法加载')).toBeHidden()
  const after = await results(page).allTextContents()
  expect(after.slice(0, before.length)).toEqual(before)
  expect(after.slice(before.length)).toEqual([
    expect.stringContaining('龙鳞奖'),
    expect.stringContaining('龙舟'),
  ])
})

test('a search without results says so, while a search that fails offline can be retried', async ({
  page,
  context,
}) => {
  await page.goto('/#/pages/search/search')
  await expect(page.getByText('热门用户')).toBeVisible()
  await search(page, 'xyz')
  await expect(page.getByText('未找到"xyz"相关结果')).toBeVisible()
  await expect(page.getByText('换个关键词试试')).toBeVisible()

  await context.setOffline(true)
  await search(page, '龙')
  await expect(page.getByText('加载失败')).toBeVisible()
  await expect(page.getByText('未找到')).toBeHidden()
  await context.setOffline(false)
  await button(page, '重试').tap()
  await expect(page.getByText('养龙人')).toBeVisible()
})

test('results that load slowly do not delay the others, and the user can leave a tab while its results are loading', async ({
  page,
  service,
}) => {
  await page.goto('/#/pages/search/search')
  await expect(page.getByText('热门用户')).toBeVisible()
  await service.setNextReply({ file: 'articles.php', action: 'search', held: true })
  await search(page, '龙')
  await expect(page.getByText('养龙人')).toBeVisible()
  await expect(page.getByText('加载中...')).toBeVisible()
  await service.release()
  await expect(page.getByText('写龙之前，先写看见龙的人')).toBeVisible()

  await tab(page, '用户').tap()
  await expect(page.getByText('青梧').first()).toBeVisible()
  await service.setNextReply({ file: 'user-profile.php', action: 'search_users', held: true })
  const answer = page.waitForResponse(/search_users.*keyword=%/)
  await search(page, '龙')
  await tab(page, '世界').tap()
  await service.release()
  await answer
  await tab(page, '用户').tap()
  await expect(page.getByText('青梧').first()).toBeVisible()
  await expect(page.getByText('搜索记录')).toBeHidden()
})

test('a search is in the history even if the user goes back before the slowest results have arrived', async ({
  page,
  service,
}) => {
  await page.goto('/#/pages/search/search')
  await expect(page.getByText('热门用户')).toBeVisible()
  await service.setNextReply({ file: 'articles.php', action: 'search', held: true })
  await search(page, '龙')
  await expect(page.getByText('养龙人')).toBeVisible()
  await button(page, '返回').tap()
  await expect(page.getByText('搜索记录')).toBeVisible()
  await expect(button(page, '龙')).toBeVisible()
  await service.release()
})

test('after a search, the tab 创作圈 shows results for the same keyword, and Back returns to the recommendations', async ({
  page,
}) => {
  await page.goto('/#/pages/index/index')
  await page.goto('/#/pages/search/search?type=character')
  await search(page, '龙')
  await expect(page.getByText('养龙人')).toBeVisible()
  await tab(page, '创作圈').tap()
  await page.getByText('龙这个意象，还能写出新意吗？').tap()
  await expect(page).toHaveURL(/kind%3Ddiscussion%26post%3D3%26answer%3D502$/)
  await page.goBack()
  await expect(page.getByText('龙这个意象，还能写出新意吗？')).toBeVisible()

  await page.goBack()
  await expect(page.getByText('最近帖子')).toBeVisible()
  await expect(page.getByRole('textbox')).toHaveValue('')
  await button(page, '龙').tap()
  await expect(page.getByText('没有更多了')).toBeVisible()
  await button(page, '返回').tap()
  await button(page, '返回').tap()
  await expect(page).toHaveURL(/pages\/index\/index$/)
})

for (const [address, text] of [
  [`q=${encodeURIComponent('100%')}`, '100%'],
  ['keyword=%25E4%25B8%2580%25E5%258D%2583', '一千'],
  ['q=%25E4%25B8&keyword=x', '%E4%B8'],
])
  test(`a search link with the parameters "${address}" searches for "${text}"`, async ({ page }) => {
    await page.addInitScript(() => (localStorage.search_history_all = '{"not":"a list"}'))
    await page.goto(`/#/pages/search/search?${address}`)
    await expect(page.getByText(`未找到"${text}"相关结果`)).toBeVisible()
    await button(page, '返回').tap()
    await expect(page.getByRole('listitem').getByText(text, { exact: true })).toBeVisible()
  })

test('if the recommended libraries (公有库) on the search page fail to load, the user can retry, and then load more without repeats', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file: 'public_library.php', action: 'get_list', status: 500 })
  await page.goto('/#/pages/search/search')
  await expect(page.getByText('热门用户')).toBeVisible()
  await expect(page.getByText('热门公有库')).toBeHidden()
  await expect(page.getByText('加载失败')).toBeVisible()
  await button(page, '重试').tap()
  await expect(page.getByText('热门公有库')).toBeVisible()

  await tab(page, '公有库').tap()
  const cards = results(page).filter({ hasText: '使用' })
  await expect(cards).toHaveCount(10)
  await button(page, '加载更多').tap()
  await expect.poll(() => cards.count()).toBeGreaterThan(10)
  const titles = await cards.allTextContents()
  expect(new Set(titles).size).toBe(titles.length)
})

test('after a login has expired, the next user does not see the searches of the previous one', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/search/search')
  await search(page, '离婚')
  await expect(page.getByText('未找到"离婚"相关结果')).toBeVisible()
  await page.goto('about:blank')
  await page.goto('/#/pages/search/search')
  await expect(button(page, '离婚')).toBeVisible()

  await service.setNextReply({ file: 'novel.php', status: 401, body: { code: 401, msg: '登录已过期' } })
  await page.goto('about:blank')
  await page.goto('/#/pages/novels/novels')
  await logIn(page, '13900000000')
  await expect(page).toHaveURL(/pages\/(index|novels)\//)
  await page.goto('about:blank')
  await page.goto('/#/pages/search/search')
  await expect(page.getByText('热门用户')).toBeVisible()
  await expect(button(page, '离婚')).toHaveCount(0)
})
