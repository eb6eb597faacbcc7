import type { Page } from '@playwright/test'
import { expect } from './scene'

/** Where a graph places its characters is its own affair: those it is about are found by their colour. */
export const placesOfHeroes = (page: Page) =>
  page.locator('.graph canvas').evaluate((canvas: HTMLCanvasElement) => {
    const { width, height } = canvas
    const box = canvas.getBoundingClientRect()
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, width, height)
    const places: { x: number; y: number }[] = []
    for (let y = 0; y < height; y += 8)
      for (let x = 0; x < width; x += 8) {
        const [red = 0, green = 0, blue = 0] = data.slice((y * width + x) * 4, (y * width + x) * 4 + 3)
        const isHero = red > 240 && green > 90 && green < 125 && blue < 70
        const place = { x: box.x + (x / width) * box.width, y: box.y + (y / height) * box.height }
        const isKnown = places.some((other) => Math.hypot(other.x - place.x, other.y - place.y) < 60)
        if (isHero && !isKnown) places.push(place)
      }
    return places
  })

/** By a tap on one hero after the other, until the sheet says `name`. */
export async function openRelationsOf(page: Page, name: string, title = '编辑关系') {
  await expect(page.locator('.graph [role=status]')).toBeHidden()
  await expect.poll(async () => (await placesOfHeroes(page)).length).toBeGreaterThan(0)
  const editor = page.getByRole('dialog', { name: title })
  for (const { x, y } of await placesOfHeroes(page)) {
    await page.touchscreen.tap(x, y + 8)
    await expect(editor).toBeVisible()
    if (await editor.getByText(`${name}的关系`).isVisible()) return
    await editor.getByRole('button', { name: '关闭' }).tap()
    await expect(editor).toBeHidden()
  }
  throw new Error(`${name} is not in the graph`)
}
