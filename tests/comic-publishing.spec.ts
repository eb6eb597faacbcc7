import type { Page } from '@playwright/test'
import { comicFile, comicRequests, expectText, openComic, shotIn } from './comics'
import { button, expect, timeoutAfterSuccess, test, type Service } from './scene'

const file = comicFile
const merging = { file, action: 'generate_page_image' }
const picture = (page: Page, number: number) => page.getByAltText(`第 ${number} 页`)
const count = async (service: Service, action: string) => (await comicRequests(service, action)).length

/** Opens a comic with three pages. All pictures are drawn, but no page has been merged into a single image yet. */
async function openFinishedComic(page: Page, service: Service) {
  await openComic(page, service, 2)
  await expect(shotIn(page, 1)).toBeVisible()
}
async function previewChapter(page: Page) {
  await button(page, '预览').click()
  await page.getByRole('button', { name: '预览本章节' }).click()
}
async function publish(page: Page) {
  await button(page, '发布').click()
  await page.getByRole('button', { name: '发布为漫画章节' }).click()
}

/**
 * Lets the service turn each comic page into a single image, one page at a time. Before each page, the app has to
 * show how many pages are left: `counts` are these numbers.
 */
async function mergeRest(page: Page, service: Service, counts: number[]) {
  for (const left of counts) {
    await expectText(page, `自动合成中 剩${left}页`)
    await service.release()
    if (left !== counts.at(-1)) await service.setNextReply({ ...merging, held: true })
    await page.clock.runFor(5200)
  }
}

test('a finished comic page can be previewed while other pages still have shots to draw', async ({
  page,
  service,
}) => {
  await openComic(page, service)
  await expect(shotIn(page, 1)).toBeVisible()
  await button(page, '预览').click()
  await expect(page.getByRole('button', { name: '全部页面 · 3/9 个镜头已生成' })).toBeDisabled()
  await service.setNextReply({ ...merging, held: true })
  await page.getByRole('button', { name: '第 1 页 · 3/3 个镜头已生成' }).click()
  await expectText(page, '正在合成前 1 页预览…')
  await service.release()
  await expect(picture(page, 1)).toBeVisible()
  await page.goBack()
  await expect(shotIn(page, 1)).toBeVisible()
})

test('a user who declines the price of a comic preview is not asked again for each page, and can retry a single page', async ({
  page,
  service,
}) => {
  const billing = { action: 'shot', total_cost: 1000, word_balance: 5000 }
  await openFinishedComic(page, service)
  await service.setNextReply({
    ...merging,
    times: 3,
    body: { code: 200, data: { need_billing_confirm: 1, billing } },
  })
  await previewChapter(page)
  await expectText(page, '扣费后余额：4000')
  await button(page, '取消').click()
  await expect(button(page, '重试')).toHaveCount(3)
  await expect(page.getByText('确认生成')).toBeHidden()
  await button(page, '重试').first().click()
  await expect(picture(page, 1)).toBeVisible()
  await expect(button(page, '重试')).toHaveCount(2)
  expect(await count(service, 'generate_page_image')).toBe(4)
})

test('a comic is published after the shots of each page were merged into one picture', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await service.set('comicMergePolls', 3)
  await openFinishedComic(page, service)
  await service.setNextReply({ ...merging, held: true })
  await publish(page)
  await mergeRest(page, service, [3, 2, 1])
  await expectText(page, '该章节已进入审核，审核成功后会自动发布')
  await expect(button(page, '已锁定')).toBeDisabled()
})

test('a comic is not published if the shots of a page could not be merged into one picture', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await openFinishedComic(page, service)
  await service.setNextReply({ ...merging, body: { code: 500, msg: '画面合成失败' } })
  await service.setNextReply({ ...merging, held: true })
  await publish(page)
  await mergeRest(page, service, [3, 2])
  await expectText(page, '还有 1 个页面未合成')
  await expectText(page, '第1页：画面合成失败（错误码 500）')
  expect(await count(service, 'publish_project')).toBe(0)

  await button(page, '知道了').click()
  await service.setNextReply({ file, action: 'publish_project', ...timeoutAfterSuccess })
  await page.getByRole('button', { name: '发布为漫画章节' }).click()
  await expectText(page, '该章节已进入审核，审核成功后会自动发布')
  expect(await count(service, 'publish_project')).toBe(1)
})

test('if the service cannot merge a page into one picture, the user decides whether to publish the comic all the same', async ({
  page,
  service,
}) => {
  await openFinishedComic(page, service)
  for (const id of [5, 6]) await service.set(`comicPages.${id}.merge_status`, 2)
  await service.set('comicMergeFailure', '画面过大')
  await publish(page)
  await expectText(page, '第1页：画面过大')
  await button(page, '取消').click()
  expect(await count(service, 'publish_project')).toBe(0)

  await page.getByRole('button', { name: '发布为漫画章节' }).click()
  await button(page, '仍要发布').click()
  await expectText(page, '该章节已进入审核，审核成功后会自动发布')
  expect(await count(service, 'generate_page_image')).toBe(2)
})

test('publishing a comic waits until the last change is saved, and asks the user if saving fails', async ({
  page,
  service,
}) => {
  await openFinishedComic(page, service)
  for (const id of [4, 5, 6]) await service.set(`comicPages.${id}.merge_status`, 2)
  const saving = { file, action: 'save_shot_crop' }
  await service.setNextReply({ ...saving, status: 500, times: 2 })
  await shotIn(page, 1).click()
  await button(page, '放大').click()
  await publish(page)
  await expectText(page, '有修改没有保存成功')
  await button(page, '取消').click()
  expect(await count(service, 'publish_project')).toBe(0)

  await service.setNextReply({ ...saving, delay: 1500 })
  await page.getByRole('button', { name: '发布为漫画章节' }).click()
  await expectText(page, '该章节已进入审核，审核成功后会自动发布')
  expect(await service.get('comicShots.10.crop.zoom')).toBe(1.1)
})

for (const [action, leave] of Object.entries({
  'tapping 返回': (page: Page) => button(page, '返回').click(),
  'pressing Back': (page: Page) => page.goBack(),
}))
  test(`${action} while the pages of a comic are prepared for publishing stops the publishing, and tells the user`, async ({
    page,
    service,
  }) => {
    await page.clock.install()
    await openFinishedComic(page, service)
    await publish(page)
    await expectText(page, '自动合成中')
    await expect.poll(() => count(service, 'generate_page_image')).toBeGreaterThan(0)
    await leave(page)
    await expectText(page, '漫画还没有提交，离开后不会发布')
    const merged = await count(service, 'generate_page_image')
    await page.clock.runFor(20_000)
    await button(page, '取消').click()
    await expectText(page, '发布已停止')
    await expect(button(page, '发布')).toBeEnabled()
    expect(await count(service, 'publish_project')).toBe(0)
    expect(await count(service, 'generate_page_image')).toBe(merged)
  })

test('a user who stops publishing a comic while the last change is being saved is not asked whether to publish without it', async ({
  page,
  service,
}) => {
  await openFinishedComic(page, service)
  await service.setNextReply({ file, action: 'save_shot_crop', status: 500, times: 2, held: true })
  await shotIn(page, 1).click()
  await button(page, '放大').click()
  await expect.poll(() => count(service, 'save_shot_crop')).toBe(1)
  await publish(page)
  await button(page, '返回').click()
  await expectText(page, '漫画还没有提交，离开后不会发布')
  // Publishing sends the change a second time.
  const failure = page.waitForResponse(
    async (reply) => reply.status() === 500 && (await count(service, 'save_shot_crop')) === 2,
  )
  await service.release()
  await failure
  await button(page, '取消').click()
  await expectText(page, '发布已停止')
  await expect(page.getByText('有修改没有保存成功')).toBeHidden()
})

for (const action of ['get_or_create_project', 'list_pages'])
  test(`if the request ${action} fails, the comic can only be published after a successful retry`, async ({
    page,
    service,
  }) => {
    await service.setNextReply({ file, action, status: 500 })
    await openComic(page, service, 2)
    await expectText(page, '加载工程失败')
    await expect(button(page, '发布')).toBeDisabled()
    await button(page, '加载失败，点击重试').click()
    await expect(button(page, '发布')).toBeEnabled()
  })

test('a comic cannot be published while its chapter is being split into shots', async ({ page, service }) => {
  await service.set('comicSplits.2', { status: 'running', polls: 9, words: 0, error: '' })
  await openComic(page, service, 2)
  await expectText(page, '正在生成漫画分镜')
  await expect(button(page, '分镜中...')).toBeDisabled()
})

for (const status of [200, 403])
  test(`an author who needs a contract to publish a comic is led to the sign center (refusal with HTTP status ${status})`, async ({
    page,
    service,
  }) => {
    await openComic(page, service, 2)
    for (const id of [4, 5, 6]) await service.set(`comicPages.${id}.merge_status`, 2)
    await service.setNextReply({
      file,
      action: 'publish_project',
      status,
      body: { code: 403, data: { need_sign: 1 } },
    })
    await publish(page)
    await expectText(page, '您还没有成为签约作者，暂时无法发布，请前往签约中心完成签约')
    await button(page, '前往签约').click()
    await expect(page).toHaveURL(/sign-center/)
  })

test('a comic can be saved in the album as one long image', async ({ page, service }) => {
  const exportPicture = async () => {
    await button(page, '发布').click()
    await page.getByRole('button', { name: '导出漫画到相册' }).click()
  }
  await openFinishedComic(page, service)
  await service.setNextReply({
    file,
    action: 'publish_project',
    body: { code: 200, data: { data: { url: '/api/gone.png' } } },
  })
  await exportPicture()
  await expectText(page, '长图下载失败：HTTP 404')
  const saved = page.waitForEvent('download')
  await exportPicture()
  await saved
  await expectText(page, '长图已保存到相册')
  await expect(button(page, '发布')).toBeEnabled()
})
