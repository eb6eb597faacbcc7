import { expect, type Locator, type Page } from '@playwright/test'

export interface Point {
  x: number
  y: number
}

/** Matches a point to a tenth of a pixel, because some browsers add a few millionths. */
export const near = (x: number, y: number) => ({ x: expect.closeTo(x, 1), y: expect.closeTo(y, 1) })

/** Returns the middle of an element. The element may be covered by another one. */
export async function middleOf(element: Locator): Promise<Point> {
  const { x, y, width, height } = (await element.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

/** Returns a finger that a test presses, moves and lifts step by step. */
export async function fingerOn(page: Page) {
  const touch = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel', ...touchPoints: Point[]) =>
    touch.send('Input.dispatchTouchEvent', { type, touchPoints })
  return {
    press: (point: Point) => send('touchStart', point),
    moveTo: (point: Point) => send('touchMove', point),
    lift: () => send('touchEnd'),
    /**
     * Ends the touch as a phone does when it takes over the gesture, for example to scroll. The user has not lifted
     * the finger.
     */
    cancel: () => send('touchCancel'),
  }
}

export async function drag(page: Page, from: Point, to: Point, finger = false) {
  const stops = [from, { x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 }, to]
  if (!finger) {
    await page.mouse.move(from.x, from.y)
    await page.mouse.down()
    for (const { x, y } of stops) await page.mouse.move(x, y)
    return page.mouse.up()
  }
  const touch = await fingerOn(page)
  await touch.press(from)
  for (const stop of stops) await touch.moveTo(stop)
  await touch.lift()
}

/**
 * Moves two fingers apart or together, on a horizontal line through the middle of the screen. `from` and `to` are
 * their distances in pixels.
 */
export async function pinch(page: Page, from: number, to: number) {
  const { width, height } = page.viewportSize()!
  const fingers = (apart: number) =>
    [-1, 1].map((side) => ({ x: width / 2 + (side * apart) / 2, y: height / 2 }))
  const touch = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: Point[]) =>
    touch.send('Input.dispatchTouchEvent', { type, touchPoints })
  await send('touchStart', fingers(from))
  for (const part of [0.25, 0.5, 0.75, 1]) await send('touchMove', fingers(from + (to - from) * part))
  await send('touchEnd', [])
}
