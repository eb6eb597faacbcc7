import type { Page } from '@playwright/test'
import { button, expect, signIn, test } from './scene'

const cards = (page: Page) => page.getByRole('button', { name: /人使用$/ })

test('the filter 免费 shows only free libraries, and loads another page if it finds few', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/public-library/public-library')
  await expect(page.getByText('共 48 个')).toBeVisible()
  // Tapping the selected sort order or tab again loads other libraries.
  for (const chosen of [page.getByRole('radio', { name: '随机' }), page.getByRole('tab', { name: '全部' })]) {
    const others = page.waitForResponse(/get_list/)
    await chosen.tap()
    await others
  }
  await page.getByRole('radio', { name: '免费' }).tap()
  // The first and the second page contain three free libraries each.
  await expect(page.getByText('共 6 个')).toBeVisible()
  await expect(cards(page)).toHaveCount(6)
  await expect(cards(page).filter({ hasText: '免费' })).toHaveCount(6)
  const asked = (await service.requests('public_library.php', 'get_list')).slice(3)
  expect(asked.map(({ url }) => new URL(url).searchParams.get('page'))).toEqual(['1', '2'])
  await cards(page).last().scrollIntoViewIfNeeded()
  await expect(page.getByText('共 7 个')).toBeVisible()
  await expect(page.getByText('已加载全部')).toBeVisible()
})

test('libraries of the previous category are ignored if they arrive late, and a failed search can be retried', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.setNextReply({ file: 'public_library.php', held: true })
  const late = page.waitForResponse((reply) => reply.url().includes('category=meme'))
  await page.goto('/#/pages/public-library/public-library?category=meme')
  await expect(page.getByRole('tab', { name: '热梗' })).toHaveAttribute('aria-selected', 'true')
  await page.getByRole('tab', { name: '词汇' }).tap()
  await expect(cards(page)).toHaveCount(12)
  await service.release()
  await (await late).finished()
  await expect(cards(page).filter({ hasText: '特色词汇' })).toHaveCount(12)

  await service.setNextReply({ file: 'public_library.php', body: { code: 500, msg: 'busy' } })
  await button(page, '搜索公有库').tap()
  await page.getByPlaceholder('搜索公有库').fill('航海')
  await button(page, '搜索').tap()
  await button(page, '加载失败，点击重试').tap()
  await expect(cards(page)).toHaveCount(4)
  await expect(button(page, '航海')).toBeVisible()
})

test('a user joins, rates and uses a public library', async ({ page, service }) => {
  await signIn(page, service)
  await service.set('joinedLibraries.1', [])
  // No other library is similar to this one, so the page recommends others of its category.
  await service.set('publicLibraries.1.name', '夜宴')
  await page.goto('/#/pages/library-detail/library-detail?id=1')
  await expect(page.getByText('相关推荐')).toBeVisible()
  await expect(page.getByRole('button', { name: '夜宴' })).toBeHidden()

  await service.setNextReply({ file: 'public_library.php', action: 'join', lose: true })
  await button(page, '加入私有库').tap()
  await expect(page.getByText('已加入您的私有库，可以直接使用')).toBeVisible()

  await button(page, '评价').tap()
  await page.getByRole('radio', { name: '4星' }).tap()
  const comment = page.getByPlaceholder('写下你的评价')
  await comment.fill('转折很密。')
  await service.setNextReply({
    file: 'public_library.php',
    action: 'rate',
    body: { code: 500, msg: '稍后再试' },
  })
  await button(page, '提交评分').tap()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await button(page, '关闭').last().tap()
  await button(page, '评价').tap()
  await expect(comment).toHaveValue('转折很密。')
  await service.setNextReply({ file: 'public_library.php', action: 'rate', lose: true })
  await button(page, '提交评分').tap()
  await expect(page.getByText('已评分 4 分')).toBeVisible()
  await expect(page.getByRole('article').filter({ hasText: '转折很密。' })).toBeVisible()

  await button(page, '立即使用').tap()
  await expect(page).toHaveURL(/novels\/novels/)
  await expect(page.getByText('在“选择私有库配置”中勾选这个库')).toBeVisible()
})

test('a library that failed to load can be retried, and only a missing one is shown as deleted', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.setNextReply({ file: 'public_library.php', action: 'get_detail', drop: true })
  await page.goto('/#/pages/library-detail/library-detail?id=4')
  for (const status of [500, 200]) {
    const busy = { status, body: { code: 500, msg: '系统繁忙' } }
    await service.setNextReply({ file: 'public_library.php', action: 'get_detail', ...busy })
    await button(page, '加载失败，点击重试').tap()
    await expect(page.getByText('系统繁忙')).toBeVisible()
  }
  await button(page, '加载失败，点击重试').tap()
  await expect(page.getByText('甲方修仙语录', { exact: true })).toBeVisible()
  await service.set('publicLibraries.4', undefined)
  await page.reload()
  await expect(page.getByText('内容不存在或已删除')).toBeVisible()
})
