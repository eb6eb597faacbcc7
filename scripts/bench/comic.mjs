import { longestFrame, openPhone, showPhotographs, slowDown, steer } from './measure.mjs'

const slots = Array.from({ length: 10 }, (_, at) => at)
/** The service's reply for a comic page with ten pictures: five rows of two. */
const fullPage = {
  page: {
    id: 1,
    layout_json: slots.map((at) => ({ x: (at % 2) / 2, y: Math.floor(at / 2) / 5, w: 0.5, h: 0.2 })),
  },
  shots: slots.map((at) => ({
    id: at + 1,
    shot_no: at + 1,
    slot_index: at,
    shot_image_url: `/uploads/drawn/${at}.jpg`,
    shot_status: 2,
  })),
}

export async function openFullPage(bench, layers = []) {
  await steer(bench.app, 'reset')
  const selected = { file: 'comic_editor.php', action: 'select_page' }
  await steer(bench.app, 'next', { ...selected, body: { code: 200, data: { ...fullPage, layers } } })
  const page = await openPhone(bench)
  await showPhotographs(page, 768, 1024)
  await page.goto(`${bench.app.origin}/#/pages/comic-editor/comic-editor?chapter_id=1&source=worldview`)
  return page
}
const picture = (page) => page.getByRole('button', { name: '镜头#4', exact: true })

/**
 * Moves the fingers to and fro on the screen. `fingersAt` is called with an offset that swings between -1 and 1, and
 * with the progress of the gesture from 0 to 1. It returns the positions of the fingers.
 */
export async function swing(page, fingersAt) {
  const session = await page.context().newCDPSession(page)
  const touch = (type, ...touchPoints) => session.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', ...fingersAt(0, 0))
  for (let step = 1; step <= 90; step++) {
    await touch('touchMove', ...fingersAt(Math.sin(step / 15), step / 90))
    await page.waitForTimeout(8)
  }
  await touch('touchEnd')
}

/**
 * Runs `action` three times and measures the longest frame of each run. Returns the shortest of these three, because
 * other work on this machine can only make frames longer.
 */
export async function shortestOfThree(page, action) {
  await slowDown(page)
  const frames = []
  for (let round = 0; round < 3; round++) frames.push(await longestFrame(page, action))
  return Math.min(...frames)
}

/**
 * Returns the longest frame, in milliseconds, while the user moves and zooms one of the ten pictures on a comic page.
 */
export async function measureCropping(bench) {
  const page = await openFullPage(bench)
  await picture(page).click()
  const zoom = page.getByText('100%')
  await zoom.waitFor()
  const { x, y, width, height } = await picture(page).boundingBox()
  const [middle, top] = [x + width / 2, y + height / 3]
  const frame = await shortestOfThree(page, async () => {
    await swing(page, (offset) => [{ x: middle + offset * 70, y: top + offset * 60 }])
    await swing(page, (offset) => [
      { x: middle - 30 - offset * 25, y: top },
      { x: middle + 30 + offset * 25, y: top },
    ])
  })
  if (await zoom.isVisible()) throw new Error('the picture was not zoomed')
  await page.context().close()
  return frame
}

/**
 * Returns the longest frame, in milliseconds, while the user paints over the part of a picture that the AI should
 * change.
 */
export async function measureMaskPainting(bench) {
  const page = await openFullPage(bench)
  await picture(page).click()
  await page.getByRole('button', { name: '局部编辑', exact: true }).click()
  const canvas = page.getByRole('img', { name: '涂抹要修改的部分' })
  await canvas.hover()
  const { x, y, width, height } = await canvas.boundingBox()
  const frame = await shortestOfThree(page, () =>
    swing(page, (offset, part) => [
      { x: x + width * (0.5 + offset * 0.4), y: y + height * (0.1 + part * 0.8) },
    ]),
  )
  if (await page.getByRole('button', { name: '清空蒙版' }).isDisabled())
    throw new Error('nothing was painted')
  await page.context().close()
  return frame
}
