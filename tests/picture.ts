import type { Page } from '@playwright/test'

interface Drawn {
  width: number
  height: number
  type?: string
  /** Nothing is to be seen on it. */
  clear?: boolean
}

/** A picture: red tells how far to the right a point lies, green how far down, and blue is everywhere. */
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

/** The same JPEG as a camera leaves it, with a note of where it was taken. */
export function withLocation(picture: Buffer) {
  const note = Buffer.from('N31.2304 E121.4737')
  return Buffer.concat([
    picture.subarray(0, 2),
    Buffer.from([0xff, 0xfe, 0, note.length + 2]),
    note,
    picture.subarray(2),
  ])
}
