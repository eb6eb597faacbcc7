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

/** Places of the resting figure, in parts of its picture. */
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

test('a head that is dragged aside turns the neck as far as it goes, and 撤销 takes back the whole drag', async ({
  page,
}) => {
  const head = await pointOf(page, 'head')
  await drag(page, head, { x: head.x + 150, y: head.y + 60 }, true)
  await isSelected(page, '头部')
  await bone(page, '颈部').click()
  await expect(slider(page, '倾斜')).toHaveValue('25')

  // The phone takes a touch away, such as for a call: it ends as if the finger had been lifted.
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

test('the figure is moved and zoomed, and its bones are still found below the finger', async ({ page }) => {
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

  // What lies between the two fingers stays there.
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

test('with 对称编辑 the other side turns as well', async ({ page }) => {
  await page.getByRole('checkbox', { name: '对称编辑' }).check()
  await bone(page, '左肘').click()
  await slider(page, '弯曲角度').fill('30')
  await bone(page, '右肘').click()
  await expect(slider(page, '弯曲角度')).toHaveValue('330')
})
