import type { Page } from '@playwright/test'
import { expect } from './scene'

/** The graph library decides where the characters are drawn, so the main characters are found by their colour. */
const currentHeroPositions = (page: Page) =>
  page.locator('.graph canvas').evaluate((canvas: HTMLCanvasElement) => {
    const { width, height } = canvas
    const box = canvas.getBoundingClientRect()
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, width, height)
    const isOrange = (x: number, y: number) => {
      const [red = 0, green = 0, blue = 0] = data.slice((y * width + x) * 4, (y * width + x) * 4 + 3)
      return red > 240 && green > 90 && green < 150 && blue < 100
    }
    const places: { x: number; y: number }[] = []
    for (let y = 0; y < height; y += 8)
      for (let x = 8; x < width; x += 8) {
        // Checks three points, because a main character is a large orange area. The lines of the character that was
        // tapped last are orange, too, but too thin to cover all three points.
        const isHero = isOrange(x, y) && isOrange(x - 8, y + 12) && isOrange(x + 8, y + 12)
        const place = { x: box.x + (x / width) * box.width, y: box.y + (y / height) * box.height }
        const isKnown = places.some((other) => Math.hypot(other.x - place.x, other.y - place.y) < 60)
        if (isHero && !isKnown) places.push(place)
      }
    return places
  })

/** Waits until the graph has stopped moving, and returns the positions of the main characters. */
export async function heroPositions(page: Page) {
  let before = '[]'
  const isAtRest = async () => {
    const now = JSON.stringify(await currentHeroPositions(page))
    const isSame = now === before && now !== '[]'
    before = now
    return isSame
  }
  await expect.poll(isAtRest, { intervals: [300] }).toBe(true)
  return currentHeroPositions(page)
}

/** Taps the main characters one after the other, until a sheet with the text `note` opens. */
export async function openRelations(page: Page, note: string, title = '编辑关系') {
  const editor = page.getByRole('dialog', { name: title, exact: true })
  await expect(editor).toBeHidden()
  await expect(page.locator('.graph [role=status]')).toBeHidden()
  for (const { x, y } of await heroPositions(page)) {
    await page.touchscreen.tap(x, y + 8)
    await expect(editor).toBeVisible()
    if (await editor.getByText(note).isVisible()) return
    await page.goBack()
    await expect(editor).toBeHidden()
  }
  throw new Error(`nobody has: ${note}`)
}
