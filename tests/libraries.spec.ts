import type { Page } from '@playwright/test'
import { expect, signIn, test } from './scene'

const open = (page: Page) => page.goto('/#/pages/discover/discover?tab=public_library')
const failure = (page: Page) => page.getByRole('button', { name: '加载失败，点击重试' })

test('users who are not signed in see the login page instead of the public libraries', async ({
  page,
  service,
}) => {
  const told = page.getByText('请先登录').waitFor()
  await open(page)
  await told
  await expect(page).toHaveURL(/login\/login/)
  expect(await service.requests('public_library.php')).toHaveLength(0)
})

test('after switching to another ranking, a late reply for the previous one is ignored', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page)
  const first = page.getByRole('listitem').first()
  await expect(first).toContainText('宫宴下毒全流程')
  const ranking = (name: string) => page.getByRole('tab', { name })

  await ranking('好评').tap()
  await expect(first).toContainText('宫宴下毒全流程')
  await service.setNextReply({ file: 'discover.php', action: 'get_rankings', held: true })
  const late = page.waitForResponse((reply) => reply.url().includes('type=hot'))
  await ranking('热门').tap()
  await ranking('飙升').tap()
  await expect(first).toContainText('航海术语集·叁')
  await service.release()
  await (await late).finished()
  await expect(first).toContainText('航海术语集·叁')

  await service.setNextReply({
    file: 'discover.php',
    action: 'get_rankings',
    body: { code: 500, msg: 'busy' },
  })
  await ranking('热门').tap()
  await failure(page).tap()
  await expect(first).toContainText('宫宴下毒全流程')
})

test('随机探索 skips no page after a failed request, and shows no library twice', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page)
  const random = page.locator('section', { hasText: '随机探索' }).last()
  const more = page.getByRole('button', { name: '加载更多' })
  await expect(more).toBeVisible()
  await service.setNextReply({ file: 'public_library.php', status: 500, held: true })
  await more.dblclick()
  await service.release()
  await failure(page).tap()
  await more.tap()
  await expect(page.getByText('已加载全部')).toBeVisible()
  const asked = await service.requests('public_library.php', 'get_list')
  expect(asked.map(({ url }) => new URL(url).searchParams.get('page'))).toEqual(['1', '2', '2', '3'])
  const names = await random.locator('b').allTextContents()
  expect(new Set(names).size).toBe(names.length)
})

test('a tap on 换一批 (show others) replaces the recommended libraries by the next ones', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const libraries = [{ id: 7, name: '雪山救援桥段', category: 'bridge' }]
  const body = { code: 200, data: { libraries, batch: 3 } }
  await service.setNextReply({ file: 'discover.php', action: 'get_daily_recommendations', body })
  await open(page)
  await expect(page.getByText('暂无描述')).toBeVisible()
  await page.getByRole('button', { name: '换一批' }).tap()
  await expect(page.getByText('暂无描述')).toBeHidden()
  const asked = await service.requests('discover.php', 'get_daily_recommendations')
  expect(asked.map(({ url }) => new URL(url).searchParams.get('batch'))).toEqual(['0', '4'])
})
