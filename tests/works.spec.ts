import { logIn } from './log-in'
import { expireLogin, expect, signIn, test } from './scene'

/**
 * The name of the last tile in the showcase (a row of up to five works) is +新建. The + distinguishes this tile from
 * the button 新建 in the header.
 */
const create = /\+/
const names = ['更多', '编辑', create]

test('the showcase has a button for a new work if there are four works, and 更多 and 编辑 if there are five', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  for (const [count, shown] of [
    [4, [create]],
    [5, ['更多', '编辑']],
  ] as [number, (string | RegExp)[]][]) {
    await service.fill({ kind: 'works', count })
    await page.goto('about:blank')
    await page.goto('/#/pages/novels/novels')
    await expect(page.getByRole('button', { name: '开始创作' })).toBeVisible()
    for (const name of names)
      await expect(page.getByRole('button', { name })).toHaveCount(shown.includes(name) ? 1 : 0)
  }
})

test('the user can select at most five works for the showcase', async ({ page, service }) => {
  await service.fill({ kind: 'works', count: 6 })
  await signIn(page, service)
  await page.goto('/#/pages/novels/novels')
  await page.getByRole('button', { name: '编辑' }).tap()
  const works = (pressed: boolean) => page.getByRole('dialog').locator(`[aria-pressed=${pressed}]`)
  await works(false).tap()
  await expect(page.getByText('最多选择5本')).toBeVisible()

  await works(true).first().tap()
  await works(false).last().tap()
  await page.getByRole('button', { name: '保存' }).tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  const [saved] = await service.requests('novel.php', 'save_selected_novels')
  expect(saved!.body.novel_ids).toHaveLength(5)
})

test('works outside of the showcase can still be opened after another work was deleted', async ({
  page,
  service,
}) => {
  await service.fill({ kind: 'works', count: 5 })
  await signIn(page, service)
  await page.goto('/#/pages/novels/novels')
  await page.getByRole('button', { name: '编辑' }).tap()
  const chosen = page.getByRole('dialog').locator('[aria-pressed=true]')
  for (const left of [4, 3, 2]) {
    await chosen.last().tap()
    await expect(chosen).toHaveCount(left)
  }
  await page.getByRole('button', { name: '保存' }).tap()
  await expect(page.getByText('保存成功')).toBeVisible()

  await page.getByRole('button', { name: '删除' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '删除' }).tap()
  await expect(page.getByText('删除成功')).toBeVisible()
  await page.getByRole('button', { name: '更多' }).tap()
  await expect(page.getByText('共 4 部')).toBeVisible()
})

test('works stay on the screen if loading them again fails', async ({ page, service }) => {
  await signIn(page, service)
  await page.goto('/#/pages/novels/novels')
  const work = page.getByRole('heading', { name: '长夜渡' })
  await expect(work).toBeVisible()
  await service.setNextReply({ file: 'novel.php', action: 'list', drop: true, times: 3 })
  await page.getByText('首页', { exact: true }).tap()
  await page.getByText('创作中心', { exact: true }).last().tap()
  await expect(page.getByText('使用缓存数据')).toBeVisible()
  await expect(work).toBeVisible()
})

test('a work that the user selects while the list is loading stays selected', async ({ page, service }) => {
  await signIn(page, service)
  await page.goto('/#/pages/novels/novels')
  await expect(page.getByRole('heading', { name: '长夜渡' })).toBeVisible()
  await service.set('novels.2.title', '青瓦巷十四号')
  await service.setNextReply({ file: 'novel.php', action: 'list', held: true })
  await page.getByText('首页', { exact: true }).tap()
  await page.getByText('创作中心', { exact: true }).last().tap()
  await page.getByRole('button', { name: '青瓦巷十三号' }).tap()
  await service.release()
  await expect(page.getByRole('heading', { name: '青瓦巷十四号' })).toBeVisible()
})

test('a new user never sees the works of the previous user', async ({ page, service }) => {
  await signIn(page, service)
  await page.goto('/#/pages/novels/novels')
  const work = page.getByRole('heading', { name: '长夜渡' })
  await expect(work).toBeVisible()
  await expireLogin(page, service)
  await page.reload()
  await logIn(page, '13900000000')
  await expect(page).toHaveURL(/index$/)
  await service.setNextReply({ file: 'novel.php', action: 'list', body: { code: 500 } })
  await page.getByText('创作中心', { exact: true }).last().tap()
  await expect(page.getByText('加载失败，请重试').first()).toBeVisible()
  await expect(work).toBeHidden()

  await page.getByRole('button', { name: /我的$/ }).tap()
  await page.getByRole('button', { name: '退出登录' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await expect(page.getByText('已成功退出登录')).toBeVisible()
  expect(
    await page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('novels'))),
  ).toEqual([])
})

test('the list of all works loads ten at a time, and can be searched', async ({ page, service }) => {
  await service.fill({ kind: 'works', count: 25 })
  await signIn(page, service)
  await page.goto('/#/pages/novel-list/novel-list')
  const cards = page.locator('main button').filter({ hasText: '字' })
  await expect(cards).toHaveCount(10)
  await page.getByRole('button', { name: '加载更多' }).dispatchEvent('click')
  await expect(cards).toHaveCount(20)
  await cards.last().scrollIntoViewIfNeeded()
  await expect(page.getByText('已加载全部作品 · 共 25 部')).toBeVisible()
  await expect(cards).toHaveCount(25)

  await service.set('novels.1.title', '长夜新渡')
  await cards.first().tap()
  await expect(page.getByText('章节列表')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('长夜新渡')).toBeVisible()
  await expect(cards).toHaveCount(25)

  await page.getByRole('button', { name: '搜索' }).tap()
  await page.getByPlaceholder('搜索作品名称...').fill('长夜')
  await expect(cards).toHaveCount(1)
  await page.getByRole('button', { name: '清空' }).tap()
  await expect(cards).toHaveCount(10)
  await page.getByPlaceholder('搜索作品名称...').fill('长夜')
  await expect(cards).toHaveCount(1)
  await page.getByRole('button', { name: '搜索' }).tap()
  await expect(cards).toHaveCount(10)
})

test('a search from the end of the list of works shows the first results', async ({ page, service }) => {
  await service.fill({ kind: 'works', count: 60 })
  await signIn(page, service)
  await page.goto('/#/pages/novel-list/novel-list')
  const cards = page.locator('main button').filter({ hasText: '字' })
  for (const count of [20, 30, 40]) {
    await page.getByRole('button', { name: '加载更多' }).dispatchEvent('click')
    await expect(cards).toHaveCount(count)
  }
  await cards.last().scrollIntoViewIfNeeded()
  await page.getByRole('button', { name: '搜索' }).tap()
  await page.getByPlaceholder('搜索作品名称...').fill('旧稿')
  await expect(page.getByText('旧稿第26号', { exact: true })).toBeInViewport()
})

test('a refused deletion shows the reason, and a deletion whose reply is lost still removes the work', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/novels/novels')
  await page.getByRole('button', { name: '删除' }).tap()
  const box = page.getByRole('dialog', { name: '确认删除' })
  const remove = box.getByRole('button', { name: '删除' })
  await service.setNextReply({
    file: 'novel.php',
    action: 'delete',
    body: { code: 400, msg: '作品正在审核' },
  })
  await remove.tap()
  await expect(page.getByText('作品正在审核')).toBeVisible()
  // The service deletes the work, but its reply is lost.
  await service.setNextReply({ file: 'novel.php', action: 'delete', lose: true })
  await remove.tap()
  await expect(box).toBeHidden()
  await expect(page.getByRole('heading', { name: '青瓦巷十三号' })).toBeVisible()
})

test('works are shown whether the service sends their ids and lists as text, numbers or records', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const selected = { 0: { id: '2', title: '青瓦巷十三号' }, 3: { id: '1', title: '长夜渡' } }
  const body = { code: 200, data: JSON.stringify(selected) }
  await service.setNextReply({ file: 'novel.php', action: 'get_selected_novels', body })
  await page.goto('/#/pages/novels/novels')
  await expect(page.getByRole('heading', { name: '青瓦巷十三号' })).toBeVisible()
  await page.getByRole('button', { name: '长夜渡' }).tap()
  await expect(page.getByRole('button', { name: '长夜渡', pressed: true })).toBeVisible()
  await expect(page.getByRole('heading', { name: '长夜渡' })).toBeVisible()

  await page.getByRole('button', { name: '编辑' }).tap()
  const picked = page.getByRole('dialog').locator('[aria-pressed=true]')
  await expect(picked).toContainText(['长夜渡2', '青瓦巷十三号1'])
  await picked.last().tap()
  await expect(picked).toContainText(['长夜渡1'])

  for (const data of [null, '', {}, '[]']) {
    await service.setNextReply({ file: 'novel.php', action: 'list', body: { code: 200, data } })
    await page.goto('about:blank')
    await page.goto('/#/pages/novel-list/novel-list')
    await expect(page.getByText('暂无作品')).toBeVisible()
  }
})
