import { expect, signIn, test } from './scene'

const events = { file: 'plot_lines.php', action: 'get_plot_line_events' }

test('AI goes on analysing a novel for its new timeline while the user reads a chapter', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.set('upgradeStep', 0)
  await page.goto('/#/pages/novel-detail/novel-detail?id=2&tab=timeline')
  await page.getByRole('button', { name: '开始升级' }).tap()
  await expect(page.getByText('AI正在分析章节内容...')).toBeVisible()
  await service.set('upgrades.2.upgrade_progress', 50)
  await expect(page.getByText('预计需要 4 分钟')).toBeVisible()
  const progressRequest = { file: 'timeline.php', action: 'get_upgrade_progress' }
  const statusBesideCode = {
    code: 200,
    upgrade_status: 'processing',
    upgrade_progress: 75,
    total_chapters: 12,
  }
  await service.setNextReply({ ...progressRequest, body: statusBesideCode })
  await service.setNextReply({ ...progressRequest, held: true })
  await expect(page.getByText('预计需要 2 分钟')).toBeVisible()
  await service.release()

  await page.getByRole('tab', { name: '章节' }).tap()
  await page.getByText('第12章').first().tap()
  await expect(page.getByRole('textbox', { name: '章节正文' })).toBeVisible()
  await service.set('upgradeStep', 50)
  await page.getByRole('button', { name: '返回' }).tap()
  await page.getByRole('tab', { name: '线索' }).tap()
  await expect(page.getByText('第1章的推进')).toBeVisible()
})

test('events load page by page for the selected plot line, and open their chapters', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/novel-detail/novel-detail?id=1&tab=timeline')
  const rows = page.locator('.events li')
  await expect(rows).toHaveCount(10)
  await service.setNextReply({ ...events, status: 500 })
  await page.getByText('加载更多').tap()
  await page.getByText('加载失败').tap()
  await expect(rows).toHaveCount(20)

  // The title of the event changes while the user reads its chapter. Back shows the new title at the same scroll
  // position.
  await rows.last().tap()
  await page.getByRole('button', { name: '前往阅读' }).tap()
  await expect(page.getByRole('textbox', { name: '章节正文' })).toBeVisible()
  await service.set('plotEvents.20.event_title', '对岸来人')
  await page.getByRole('button', { name: '返回' }).tap()
  await expect(rows.last()).toContainText('对岸来人')
  await expect(rows.last()).toBeInViewport()

  // The user selects a plot line, and then another one before the events of the first have arrived. These late events
  // must not appear in the second plot line.
  await page.getByRole('tab', { name: '支线' }).tap()
  await page.getByText('选择支线：').tap()
  await service.setNextReply({ ...events, held: true })
  await page.getByRole('radio', { name: '七盏灯' }).tap()
  await page.getByText('选择支线：').tap()
  await page.getByRole('radio', { name: '药铺里的账' }).tap()
  await expect(rows).toHaveCount(2)
  const late = page.waitForResponse(/get_plot_line_events/)
  await service.release()
  await (await late).finished()
  await expect(rows).toHaveCount(2)

  await rows.first().tap()
  await page.getByRole('button', { name: '删除事件' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await expect(rows).toHaveCount(1)
  await rows.first().tap()
  await page.getByRole('button', { name: '前往阅读' }).tap()
  await expect(page.getByRole('textbox', { name: '章节正文' })).toBeVisible()
})

test('a double tap on 加载更多 opens no event, and deleting an event keeps the others', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  // The page shows the main plot line with the most events, here the one with 23. The service sends these numbers as
  // text, and compared as text, '9' would be greater than '23'.
  const main = [
    { id: 2, name: '七盏灯', event_count: '9' },
    { id: 1, name: '归舟', event_count: '23' },
  ]
  await service.setNextReply({
    file: 'plot_lines.php',
    action: 'get_plot_lines',
    body: { code: 200, data: { main } },
  })
  await page.goto('/#/pages/novel-detail/novel-detail?id=1&tab=timeline')
  const rows = page.locator('.events li')
  const more = page.getByText('加载更多')
  await more.scrollIntoViewIfNeeded()
  const { x, y, height } = (await more.boundingBox())!
  const finger = { x: x + 4, y: y + height / 2 }
  const underFinger = page.evaluate(
    ({ x, y }) =>
      new Promise((resolve) =>
        new MutationObserver(() =>
          resolve(document.elementsFromPoint(x, y).some((element) => element.closest('li'))),
        ).observe(document.querySelector('.events')!, { childList: true }),
      ),
    finger,
  )
  await page.touchscreen.tap(finger.x, finger.y)
  expect(await underFinger).toBe(false)
  await expect(rows).toHaveCount(20)

  const body = { code: 200, message: 'ok', data: { msg: '删除成功' } }
  await service.setNextReply({
    file: 'plot_lines.php',
    action: 'delete_event',
    lose: true,
    status: 200,
    body,
  })
  await rows.nth(14).tap()
  await page.getByRole('button', { name: '删除事件' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await expect(page.getByText('删除成功')).toBeVisible()
  await expect(rows).toHaveCount(20)
})

test('the selected subplot stays selected when the service lists a new one first', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/novel-detail/novel-detail?id=1&tab=timeline')
  await page.getByRole('tab', { name: '支线' }).tap()
  const shown = page.getByRole('button', { name: '选择支线：' })
  await expect(shown).toContainText('七盏灯')
  await page.getByRole('tab', { name: '章节' }).tap()
  const branch = [
    { id: 99, name: '北岸的钟' },
    { id: 2, name: '七盏灯' },
  ]
  const body = { code: 200, data: { branch } }
  await service.setNextReply({ file: 'plot_lines.php', action: 'get_plot_lines', body })
  const listed = page.waitForResponse(/get_plot_line_events/)
  await page.getByRole('tab', { name: '线索' }).tap()
  await listed
  await expect(shown).toContainText('七盏灯')
})
