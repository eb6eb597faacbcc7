import type { Page } from '@playwright/test'
import { freezeAnimations } from './animations'
import { comicFile as file, comicRequests, expectText, openComic, shotIn } from './comics'
import { drag, middleOf, type Point } from './drag'
import { button, expect, errorAfterSuccess, timeoutAfterSuccess, test, type Service } from './scene'

const count = async (service: Service, action: string) => (await comicRequests(service, action)).length

/**
 * Drags while the clock of the page stands still. The app saves the crop after a short pause, and on a slow machine
 * there could be such a pause in the middle of the drag.
 */
async function dragAtOnce(page: Page, from: Point, finger = false) {
  await page.clock.pauseAt(Date.now() + 60_000)
  await drag(page, from, { x: from.x + 60, y: from.y - 40 }, finger)
  await page.clock.resume()
}

test('a picture can be moved and zoomed in its slot, and stays so after a reload', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await service.set('comicShots.2.crop', { zoom: 2.95, panX: 0, panY: 0 })
  await openComic(page, service)
  await shotIn(page, 2).click()
  await expectText(page, '295%')
  const middle = await middleOf(shotIn(page, 2))
  await dragAtOnce(page, middle)
  await expect.poll(() => count(service, 'save_shot_crop')).toBe(1)
  const { crop } = (await comicRequests(service, 'save_shot_crop'))[0]
  expect(crop.zoom).toBe(2.95)
  expect(crop.panX).toBeGreaterThan(0)
  expect(crop.panY).toBeLessThan(0)

  await button(page, '放大').click()
  await expectText(page, '300%')
  await button(page, '放大').click()
  await expectText(page, '300%')
  await service.setNextReply({ file, action: 'save_shot_crop', drop: true })
  await button(page, '缩小').click()
  await button(page, '下一页').click()
  await expect(page.getByText('镜头配置')).toHaveCount(3)
  await expect.poll(() => service.get('comicShots.2.crop.zoom')).toBe(2.9)
  await page.reload()
  await shotIn(page, 2).click()
  await expectText(page, '290%')
})

test('a finger moves the selected picture, but scrolls the page on all other pictures', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await page.setViewportSize({ width: 390, height: 500 })
  await openComic(page, service)
  const top = async () => (await shotIn(page, 1).boundingBox())!.y
  const before = await top()
  const middle = await middleOf(shotIn(page, 2))
  await drag(page, middle, { ...middle, y: middle.y - 150 }, true)
  await expect.poll(top).toBeLessThan(before)

  await shotIn(page, 2).click()
  // After a swipe, the page goes on scrolling for a moment.
  let scrolled = 0
  await expect.poll(async () => scrolled === (scrolled = await top())).toBe(true)
  const now = await middleOf(shotIn(page, 2))
  await dragAtOnce(page, now, true)
  await expect.poll(() => count(service, 'save_shot_crop')).toBe(1)
  expect(await top()).toBe(scrolled)
})

test('the settings of a comic shot survive a tap outside the sheet, and are checked before they are saved', async ({
  page,
  service,
}) => {
  await openComic(page, service)
  await shotIn(page, 3).click()
  await button(page, '镜头配置').click()
  await button(page, '+ 添加角色动作').click()
  const second = page.getByRole('group', { name: '选择角色' })
  await second.getByRole('textbox').fill('把灯举高')
  await second.getByRole('button', { name: '选择角色' }).click()
  await page.getByRole('dialog').getByText('阿翎', { exact: true }).last().click()
  await page.mouse.click(200, 40)
  await expect(button(page, '保存')).toBeHidden()

  await button(page, '镜头配置').click()
  await button(page, '保存').click()
  await expect(page.getByRole('alert')).toHaveText('每个角色在一个镜头中只能有一个动作')
  expect(await count(service, 'update_shot')).toBe(0)

  await page.getByRole('group', { name: '阿翎' }).nth(1).getByLabel('删除角色动作').click()
  const weather = page.getByLabel('天气（最多200字）')
  await weather.fill('血祭之夜')
  await button(page, '保存').click()
  await expectText(page, '违规原因：')
  await button(page, '我知道了').click()
  await expect(weather).toHaveValue('血祭之夜')
  await weather.fill('雪')
  await button(page, '保存').click()
  await expectText(page, '镜头已保存')
  expect(await service.get('comicShots.3.scene_weather')).toBe('雪')
})

test('choosing a scene for a comic shot saves the text typed so far, and 取消 discards only what is typed later', async ({
  page,
  service,
}) => {
  await openComic(page, service)
  await shotIn(page, 3).click()
  await button(page, '镜头配置').click()
  const action = page.getByRole('group', { name: '阿翎' }).getByRole('textbox')
  await action.fill('把灯举高')
  await button(page, '选择场景').click()
  const scenes = page.getByRole('dialog', { name: '选择场景' })
  await scenes.getByRole('button', { name: /^选择/ }).first().click()
  await expectText(page, '并保存')
  await action.fill('把灯放下')
  await button(page, '取消').click()
  await button(page, '镜头配置').click()
  await expect(action).toHaveValue('把灯举高')
})

test('the second of two characters with the same name can be chosen for a shot', async ({
  page,
  service,
}) => {
  await service.set('ocCharacters.4.name', '苏晴')
  await openComic(page, service)
  await shotIn(page, 1).click()
  await button(page, '镜头配置').click()
  await button(page, '苏晴').first().click()
  await page.getByRole('dialog').getByText('苏晴', { exact: true }).last().click()
  await button(page, '保存').click()
  await expectText(page, '镜头已保存')
  expect(await service.get('comicShots.1.action_roles_json.0.character_id')).toBe(4)
})

test('a shot is created and deleted once, even if the replies are lost', async ({ page, service }) => {
  await openComic(page, service)
  await shotIn(page, 3).click()
  await button(page, '镜头配置').click()
  await service.setNextReply({ file, action: 'delete_shot', ...timeoutAfterSuccess })
  await button(page, '删除镜头').click()
  await button(page, '确定').click()
  await expectText(page, '镜头已删除')

  await service.setNextReply({ file, action: 'create_shot', ...errorAfterSuccess })
  await page.getByRole('button', { name: '点击添加' }).click()
  await expectText(page, '镜头已创建')
  await expectText(page, '镜头#3 中景·平视')
  expect(await count(service, 'create_shot')).toBe(1)
})

test('a new shot is not created twice if its page fails to reload', async ({ page, service }) => {
  await service.set('comicShots.3.project_id', 0)
  await openComic(page, service)
  const empty = page.getByRole('button', { name: '点击添加' })
  await expect(empty).toBeVisible()
  await service.setNextReply({ file, action: 'select_page', status: 502, body: '<html>' })
  await empty.click()
  await button(page, '加载失败，点击重试').click()
  await expectText(page, '镜头#3 中景·平视')
  expect(await count(service, 'create_shot')).toBe(1)
})

test('the second tap of a slow double tap does not press a button that has just appeared', async ({
  page,
  service,
}) => {
  const role = (character_id: number) => ({ character_id, portrait_id: 0, action: '提灯' })
  await service.set('comicShots.1.action_roles_json', [role(3), role(4), role(5)])
  await service.set('comicShots.3.project_id', 0)
  await freezeAnimations(page)
  await page.setViewportSize({ width: 390, height: 550 })
  await openComic(page, service)
  async function tapTwice({ x, y }: Point, arrival: string) {
    await page.touchscreen.tap(x, y)
    await page.waitForFunction(
      ([name, x, y]) =>
        [...document.querySelectorAll('button')].some((button) => {
          const { left, right, top, bottom } = button.getBoundingClientRect()
          const isNamed = button.innerText === name || button.ariaLabel === name
          return isNamed && left < x && x < right && top < y && y < bottom
        }),
      [arrival, x, y] as const,
    )
    await page.touchscreen.tap(x, y)
  }
  await expect(shotIn(page, 2)).toBeVisible()
  await tapTwice({ x: 55, y: 520 }, '重新生成')
  await page.mouse.click(6, 300)
  await tapTwice({ x: 345, y: 434 }, '放大')
  await page.mouse.click(6, 300)
  const empty = page.getByRole('button', { name: '点击添加' })
  await empty.scrollIntoViewIfNeeded()
  await tapTwice(await middleOf(empty), '生成')

  await shotIn(page, 1).click()
  await button(page, '镜头配置').last().click()
  const roles = page.getByRole('group')
  await roles.first().scrollIntoViewIfNeeded()
  const { x, y } = await middleOf(page.getByLabel('删除角色动作').first())
  await page.touchscreen.tap(x, y)
  await page.waitForFunction(() => document.querySelectorAll('[role=group]').length === 2)
  await page.touchscreen.tap(x, y)
  await expect(roles).toHaveCount(2)
  for (const action of ['generate_shot_image', 'save_shot_crop']) expect(await count(service, action)).toBe(0)
  expect(await count(service, 'create_shot')).toBe(1)
})

test('a shot that was deleted on another device disappears when the user tries to save it', async ({
  page,
  service,
}) => {
  await openComic(page, service)
  await shotIn(page, 3).click()
  await button(page, '镜头配置').click()
  await service.set('comicShots.3.project_id', 0)
  await button(page, '保存').click()
  await expectText(page, '镜头不存在或已被删除')
  await expect(button(page, '保存')).toBeHidden()
  await expect(page.getByRole('button', { name: '点击添加' })).toBeVisible()
})

/**
 * Measures the strokes that the user has painted on a picture to mark what AI should change. They are white in
 * `mask`.
 *
 * Returns the height in pixels of each stroke on a vertical line through the picture, from top to bottom. `part` is
 * the position of this line, from 0 (left) to 1 (right).
 */
const whiteRunLengths = (page: Page, mask: string, part: number) =>
  page.evaluate(
    async ([mask, part]) => {
      const picture = await createImageBitmap(await (await fetch(mask)).blob())
      const context = new OffscreenCanvas(picture.width, picture.height).getContext('2d')!
      context.drawImage(picture, 0, 0)
      const { data } = context.getImageData(Math.round(picture.width * part), 0, 1, picture.height)
      const column = Array.from({ length: picture.height }, (_, y) => (data[y * 4]! > 127 ? '#' : ' ')).join(
        '',
      )
      return column
        .trim()
        .split(/ +/)
        .map(({ length }) => length)
    },
    [mask, part] as const,
  )

test('when the user marks a part of a picture to be changed, each stroke is sent in the chosen width', async ({
  page,
  service,
}) => {
  await openComic(page, service)
  await shotIn(page, 2).click()
  await button(page, '局部编辑').click()
  const canvas = page.getByRole('img', { name: '涂抹要修改的部分' })
  const { x, y, width, height } = (await canvas.boundingBox())!
  const scale = await canvas.evaluate((element: HTMLCanvasElement) => element.width / element.clientWidth)
  const stroke = (part: number) =>
    drag(page, { x: x + 20, y: y + height * part }, { x: x + width - 20, y: y + height * part }, true)
  await stroke(0.2)
  const slider = (await page.getByLabel('笔刷').boundingBox())!
  await page.mouse.click(slider.x + slider.width - 1, slider.y + slider.height / 2)
  await stroke(0.6)
  await page.getByLabel('编辑描述').fill('把灯改成红色')
  await button(page, '提交编辑').click()
  await button(page, '确认').click()
  await expect.poll(() => count(service, 'edit_shot_image')).toBeGreaterThan(0)
  const { mask_image } = (await comicRequests(service, 'edit_shot_image'))[0]
  const strokes = await whiteRunLengths(page, mask_image, 0.5)
  expect(strokes.map((pixels) => Math.round(pixels / scale))).toEqual([15, 50])
})

test('on a small phone the button for the queue of requested pictures does not cover the zoom buttons', async ({
  page,
  service,
}) => {
  await page.setViewportSize({ width: 375, height: 667 })
  await openComic(page, service)
  await shotIn(page, 3).click()
  await button(page, '重新生成').click()
  await button(page, '确认').click()
  await expect(button(page, '生成队列 1')).toBeVisible()
  const bigger = await middleOf(button(page, '放大'))
  await page.mouse.click(bigger.x, bigger.y)
  await expectText(page, '110%')

  await page.mouse.click(6, bigger.y)
  await expect(button(page, '放大')).toBeHidden()
})

test('the pictures of a published comic can no longer be zoomed, and the user is told why', async ({
  page,
  service,
}) => {
  await openComic(page, service)
  await shotIn(page, 2).click()
  await button(page, '放大').click()
  await expect.poll(() => service.get('comicShots.2.crop.zoom')).toBe(1.1)
  await service.set('comicProjects.1.is_locked', 1)
  await button(page, '放大').click()
  await expectText(page, '该漫画已提交审核或已发布，禁止编辑')
  await expectText(page, '110%')
})
