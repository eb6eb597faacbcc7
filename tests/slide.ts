import type { Page } from '@playwright/test'
import { drag } from './drag'

/**
 * Drags the knob of the slider that users have to move before they log in. `share` says how far: 1 is the whole
 * track.
 */
export async function slide(page: Page, share: number, finger = false) {
  const knob = page.getByRole('slider').filter({ visible: true })
  // After an earlier slide that was too short, the knob may still be moving back. Wait until it has stopped.
  await knob.hover({ trial: true })
  const { width } = (await knob.locator('..').boundingBox())!
  const { x, y: top, height: size } = (await knob.boundingBox())!
  const from = { x: x + size / 2, y: top + size / 2 }
  await drag(page, from, { ...from, x: from.x + (width - size) * share }, finger)
}
