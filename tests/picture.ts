import type { Page } from '@playwright/test'

interface Drawn {
  width: number
  height: number
  type?: string
  /** Draws nothing, so that a PNG is fully transparent. */
  clear?: boolean
}

/**
 * Draws a picture whose colours show if it was moved, cropped or turned: red increases to the right, green increases
 * downwards, and blue is the same everywhere.
 */
export async function draw(page: Page, drawn: Drawn) {
  const base64 = await page.evaluate(({ width, height, type = 'image/jpeg', clear }) => {
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    const context = canvas.getContext('2d')!
    context.globalCompositeOperation = 'lighter'
    for (const [x, y, from, to] of [
      [width, 0, '#00f', '#f0f'],
      [0, height, '#000', '#0f0'],
    ] as const) {
      const colour = context.createLinearGradient(0, 0, x, y)
      colour.addColorStop(0, from)
      colour.addColorStop(1, to)
      context.fillStyle = colour
      if (!clear) context.fillRect(0, 0, width, height)
    }
    return canvas.toDataURL(type).split(',')[1]!
  }, drawn)
  return Buffer.from(base64, 'base64')
}

/** Writes the place where the photo was taken into a comment field of the JPEG, as some cameras do. */
export function withLocation(picture: Buffer) {
  const note = Buffer.from('N31.2304 E121.4737')
  return Buffer.concat([
    picture.subarray(0, 2),
    Buffer.from([0xff, 0xfe, 0, note.length + 2]),
    note,
    picture.subarray(2),
  ])
}
