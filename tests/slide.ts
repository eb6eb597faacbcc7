import type { Page } from '@playwright/test'

/** Draws the knob of the slide check over a share of its way and lets it go. */
export async function slide(page: Page, share: number, finger = false) {
  const knob = page.getByRole('slider').filter({ visible: true })
  // Let go too early, it is still on its way back.
  await knob.hover({ trial: true })
  const { width } = (await knob.locator('..').boundingBox())!
  const { x, y: top, height: size } = (await knob.boundingBox())!
  const y = top + size / 2
  const from = x + size / 2
  const to = from + (width - size) * share
  const stops = [from, (from + to) / 2, to]
  if (!finger) {
    await page.mouse.move(from, y)
    await page.mouse.down()
    for (const x of stops) await page.mouse.move(x, y)
    return page.mouse.up()
  }
  const touch = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...at: number[]) =>
    touch.send('Input.dispatchTouchEvent', { type, touchPoints: at.map((x) => ({ x, y })) })
  await send('touchStart', from)
  for (const x of stops) await send('touchMove', x)
  await send('touchEnd')
}
