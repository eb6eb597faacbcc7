import type { Page } from '@playwright/test'
import { drag, fingerOn, pinch, type Point } from './drag'
import { test as hosted } from './hosted'
import { expect, signIn } from './scene'

const test = hosted.extend({
  page: async ({ page, service }, use) => {
    await signIn(page, service)
    await page.goto('/#/pages/character/character')
    await expect(page.getByText('请选择骨骼')).toBeVisible()
    await use(page)
  },
})

/** Points of the figure in its initial pose, as parts of the width and the height of the canvas. */
const places = { head: [0.5, 0.19], leftForearm: [0.34, 0.53], ground: [0.1, 0.9] }

async function pointOf(page: Page, place: keyof typeof places): Promise<Point> {
  const { x, y, width, height } = (await page.getByRole('img', { name: '骨骼姿态' }).boundingBox())!
  const [across, down] = places[place]
  return { x: x + across! * width, y: y + down! * height }
}
const tap = (page: Page, { x, y }: Point) => page.touchscreen.tap(x, y)
const bone = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const slider = (page: Page, name: string) => page.getByRole('slider', { name, exact: true })
const isSelected = (page: Page, name: string) =>
  expect(bone(page, name)).toHaveAttribute('aria-pressed', 'true')

test('dragging the head turns the neck up to its limit, and 撤销 undoes the whole drag', async ({ page }) => {
  const head = await pointOf(page, 'head')
  await drag(page, head, { x: head.x + 150, y: head.y + 60 }, true)
  await isSelected(page, '头部')
  await bone(page, '颈部').click()
  await expect(slider(page, '倾斜')).toHaveValue('25')

  // The phone interrupts the touch, for example because of a call. The head stays where it was dragged, as if the
  // user had lifted the finger.
  const finger = await fingerOn(page)
  await finger.press({ x: head.x + 20, y: head.y })
  await finger.moveTo({ x: head.x - 100, y: head.y })
  await finger.cancel()
  await bone(page, '颈部').click()
  await expect(slider(page, '倾斜')).toHaveValue('-25')

  await bone(page, '撤销').click()
  await expect(slider(page, '倾斜')).toHaveValue('25')
  await bone(page, '撤销').click()
  await expect(slider(page, '倾斜')).toHaveValue('0')
  await expect(bone(page, '撤销')).toBeDisabled()

  await tap(page, await pointOf(page, 'ground'))
  await expect(page.getByText('请选择骨骼')).toBeVisible()
})

test('after moving and zooming the figure, a tap still selects the bone below the finger', async ({
  page,
}) => {
  const ground = await pointOf(page, 'ground')
  const arm = await pointOf(page, 'leftForearm')
  const findsArmAt = async (point: Point) => {
    await tap(page, ground)
    await expect(page.getByText('请选择骨骼')).toBeVisible()
    await tap(page, point)
    await isSelected(page, '左前臂')
  }
  await findsArmAt(arm)
  await drag(page, ground, { x: ground.x + 60, y: ground.y - 20 }, true)
  await isSelected(page, '左前臂')
  const moved = { x: arm.x + 60, y: arm.y - 20 }
  await findsArmAt(moved)

  // While zooming, the point between the two fingers stays in place.
  const { width, height } = page.viewportSize()!
  await pinch(page, 80, 120)
  const zoomed = {
    x: width / 2 + 1.5 * (moved.x - width / 2),
    y: height / 2 + 1.5 * (moved.y - height / 2),
  }
  await findsArmAt(zoomed)
  await expect(bone(page, '撤销')).toBeDisabled()

  await page.mouse.move(zoomed.x, zoomed.y)
  await page.mouse.wheel(0, -200)
  await findsArmAt(zoomed)
})

test('swiping over a slider scrolls the page without moving the slider, and a tap moves it', async ({
  page,
}) => {
  await bone(page, '头部').click()
  const forehead = slider(page, '额头')
  const { x, y, width } = (await forehead.boundingBox())!
  await drag(page, { x: x + width - 30, y: y + 20 }, { x: x + width - 20, y: y - 100 }, true)
  await expect.poll(async () => (await forehead.boundingBox())!.y).toBeLessThan(y - 20)
  await expect(forehead).toHaveValue('40')
  await expect(bone(page, '撤销')).toBeDisabled()

  await forehead.tap({ position: { x: width - 11, y: 20 } })
  await expect(forehead).toHaveValue('70')
  await bone(page, '撤销').click()
  await expect(forehead).toHaveValue('40')
  await expect(bone(page, '撤销')).toBeDisabled()
})

test('when the user changes the face, the view zooms in on the head until another part of the body is selected', async ({
  page,
}) => {
  const { x, y, width, height } = (await page.getByRole('img', { name: '骨骼姿态' }).boundingBox())!
  const middle = { x: x + width / 2, y: y + height / 2 }
  await tap(page, await pointOf(page, 'head'))
  await slider(page, '脸宽').press('ArrowRight')
  await tap(page, middle)
  await isSelected(page, '头部')

  await bone(page, '颈部').click()
  await tap(page, middle)
  await isSelected(page, '下躯干')
})

test('with 对称编辑 turning the left elbow also turns the right one', async ({ page }) => {
  await page.getByRole('checkbox', { name: '对称编辑' }).check()
  await bone(page, '左肘').click()
  await slider(page, '弯曲角度').fill('30')
  await bone(page, '右肘').click()
  await expect(slider(page, '弯曲角度')).toHaveValue('330')
})

const file = 'character_creator.php'
const action = 'get_styles_by_category'
const openWardrobe = (page: Page) => page.getByRole('tab', { name: '服装妆造' }).tap()
const slot = (page: Page, name: string) => page.getByRole('button', { name, exact: false }).first()
const picker = (page: Page) => page.getByRole('dialog', { name: /^选择/ })
const params = (page: Page) => page.getByRole('dialog', { name: /^调整/ })
const pick = (page: Page, style: string) => picker(page).getByRole('button', { name: style }).tap()

test('choosing a top takes off the whole outfit (套装)', async ({ page }) => {
  await openWardrobe(page)
  await slot(page, '套装').tap()
  await pick(page, '月白渡口长衫')
  await params(page).getByRole('button', { name: '完成' }).tap()
  await expect(slot(page, '套装')).toContainText('月白渡口长衫')

  await slot(page, '上衣').tap()
  await pick(page, '黛青交领上襦')
  await params(page).getByRole('button', { name: '完成' }).tap()
  await expect(slot(page, '上衣')).toContainText('黛青交领上襦')
  await expect(slot(page, '套装')).toContainText('+ 点击选择')

  await slot(page, '上衣').tap()
  await params(page).getByRole('button', { name: '移除' }).tap()
  await expect(slot(page, '上衣')).toContainText('+ 点击选择')
})

test('the shop shows only items that match the selected filters, in the selected order', async ({
  page,
  service,
}) => {
  await openWardrobe(page)
  await slot(page, '上衣').tap()
  const lastQuery = async () => {
    const { url = '' } = (await service.requests(file, action)).at(-1) ?? {}
    const { seed, token, ...query } = Object.fromEntries(new URL(url, service.origin).searchParams)
    return { ...query, ...(seed && { seed: 'some' }), signedIn: Boolean(token) }
  }
  const list = { action, part_code: 'clothing_top', page: '1', page_size: '50', signedIn: true }
  await expect.poll(lastQuery).toEqual(list)

  await picker(page).getByRole('button', { name: '默认排序' }).tap()
  await picker(page).getByRole('menuitemradio', { name: '价格从高到低' }).tap()
  await picker(page).getByPlaceholder('最高').fill('600')
  await expect.poll(lastQuery).toEqual({ ...list, sort: 'price_desc', max_cost: '600' })

  const sortButton = picker(page).getByRole('button', { name: '价格从高到低' })
  await expect(sortButton).toHaveCSS('height', '40px')
  await sortButton.tap()
  await picker(page).getByRole('menuitemradio', { name: '随机排序' }).tap()
  await picker(page).getByRole('button', { name: '古风' }).tap()
  await picker(page).getByRole('checkbox', { name: '仅看免费' }).check()
  const free = { ...list, style_type: 'free', seed: 'some', era: 'ancient', max_cost: '600' }
  await expect.poll(lastQuery).toEqual(free)
  await expect(picker(page).getByText('价格排序无意义')).toBeVisible()
  await expect(picker(page).getByText('付费')).toHaveCount(0)
})

test('late results of an earlier search for clothes do not appear in a new search', async ({
  page,
  service,
}) => {
  await openWardrobe(page)
  await slot(page, '上衣').tap()
  await expect(picker(page).getByText('月白交领上襦')).toBeVisible()

  await service.setNextReply({ file, action, held: true })
  const search = picker(page).getByPlaceholder('搜索妆造名称...')
  await search.fill('衬衫')
  await expect.poll(async () => (await service.requests(file, action)).at(-1)!.url).toContain('keyword')
  const late = page.waitForResponse((reply) => reply.url().includes(encodeURIComponent('衬衫')))
  await search.fill('毛衣')
  await expect(picker(page).getByText('月白针织毛衣')).toBeVisible()
  await service.release()
  await late
  await expect(picker(page).getByText('衬衫')).toHaveCount(0)
})

test('if the user has changed the colour of a piece of clothing, the exported data contains the new colour, and the original one in the description of the piece', async ({
  page,
}) => {
  await openWardrobe(page)
  await slot(page, '上衣').tap()
  await pick(page, '月白交领上襦')
  await params(page).getByRole('button', { name: '底色', exact: true }).tap()
  const colors = page.getByRole('dialog', { name: '选择颜色' })
  // iPhones zoom into the page when the user taps a field whose font is smaller than 16 pixels.
  await expect(colors.getByRole('textbox')).toHaveCSS('font-size', '16px')
  await colors.getByRole('button', { name: '#DC143C' }).tap()
  await colors.getByRole('button', { name: '确定' }).tap()
  await params(page).getByRole('button', { name: '完成' }).tap()
  await expect(params(page)).toBeHidden()

  await bone(page, '导出').tap()
  const { styles } = JSON.parse(await page.locator('pre').innerText())
  expect(styles).toHaveLength(1)
  expect(styles[0].params.base_color).toBe('#dc143c')
  expect(styles[0].style_config.base_color).toBe('#d6ecf0')
})

test('a slider in the settings of a piece of clothing is labelled only once and shows its number', async ({
  page,
}) => {
  await openWardrobe(page)
  await slot(page, '上衣').tap()
  await pick(page, '月白交领上襦')
  await slider(page, '通透度').fill('35')
  await expect(params(page).getByText('通透度')).toHaveCount(1)
  await expect(params(page).getByText('35', { exact: true })).toBeVisible()
})

test('the list of clothes stays visible if loading its next part fails, and a piece without a name can be put on the character', async ({
  page,
  service,
}) => {
  await openWardrobe(page)
  await slot(page, '上衣').tap()
  const cards = picker(page).getByRole('button', { name: /免费|付费/ })
  await expect(cards).toHaveCount(50)
  await service.setNextReply({ file, action, body: { code: 500, msg: '衣橱正在整理' } })
  await cards.last().scrollIntoViewIfNeeded()
  await expect(picker(page).getByText('衣橱正在整理')).toBeVisible()
  await expect(cards).toHaveCount(50)
  await picker(page).getByRole('button', { name: '点击重试' }).tap()
  await expect(cards).toHaveCount(64)

  await service.setNextReply({
    file,
    action,
    body: { code: 200, data: { styles: [{ id: 1, style_config: '{"a' }] } },
  })
  await picker(page).getByRole('button', { name: '古风' }).tap()
  await pick(page, '未命名 免费')
  await expect(params(page).getByText('该妆造暂无可调参数')).toBeVisible()
  await params(page).getByRole('button', { name: '完成' }).tap()
  await expect(slot(page, '上衣')).toContainText('未命名')
})
