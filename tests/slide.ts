import type { Page } from '@playwright/test'
import { drag } from './drag'

/** Draws the knob of the slide check over a share of its way and lets it go. */
export async function slide(page: Page, share: number, finger = false) {
  const knob = page.getByRole('slider').filter({ visible: true })
  // Let go too early, it is still on its way back.
  await knob.hover({ trial: true })
  const { width } = (await knob.locator('..').boundingBox())!
  const { x, y: top, height: size } = (await knob.boundingBox())!
  const from = { x: x + size / 2, y: top + size / 2 }
  await drag(page, from, { ...from, x: from.x + (width - size) * share }, finger)
}
