import { longestFrame, openPhone, showPhotographs, slowDown, steer } from './measure.mjs'

const places = Array.from({ length: 10 }, (_, at) => at)
/** Ten pictures, two in a row. */
const fullPage = {
  page: {
    id: 1,
    layout_json: places.map((at) => ({ x: (at % 2) / 2, y: Math.floor(at / 2) / 5, w: 0.5, h: 0.2 })),
  },
  shots: places.map((at) => ({
    id: at + 1,
    shot_no: at + 1,
    slot_index: at,
    shot_image_url: `/uploads/drawn/${at}.jpg`,
    shot_status: 2,
  })),
  layers: [],
}

/** One finger moves the picture in its slot to and fro, then two zoom in and out. */
async function cropPicture(page, { x, y, width, height }) {
  const session = await page.context().newCDPSession(page)
  const touch = (type, ...touchPoints) => session.send('Input.dispatchTouchEvent', { type, touchPoints })
  const [middle, top] = [x + width / 2, y + height / 3]
  const gesture = async (fingersAt) => {
    await touch('touchStart', ...fingersAt(0))
    for (let step = 1; step <= 90; step++) {
      await touch('touchMove', ...fingersAt(Math.sin(step / 15)))
      await page.waitForTimeout(8)
    }
    await touch('touchEnd')
  }
  await gesture((way) => [{ x: middle + way * 70, y: top + way * 60 }])
  await gesture((way) => [
    { x: middle - 30 - way * 25, y: top },
    { x: middle + 30 + way * 25, y: top },
  ])
}

/** Milliseconds of the longest frame while a picture among ten is fitted into its slot, slowed 4 times. */
export async function croppedPicture(bench) {
  await steer(bench.app, 'reset')
  const selected = { file: 'comic_editor.php', action: 'select_page' }
  await steer(bench.app, 'next', { ...selected, body: { code: 200, data: fullPage } })
  const page = await openPhone(bench)
  await showPhotographs(page, 400, 400)
  await page.goto(`${bench.app.origin}/#/pages/comic-editor/comic-editor?chapter_id=1&source=worldview`)
  const shot = page.getByRole('button', { name: '镜头#4', exact: true })
  await shot.click()
  const zoom = page.getByText('100%')
  await zoom.waitFor()
  await slowDown(page)
  // Other work on the machine only ever makes a frame longer.
  const frames = []
  const place = await shot.boundingBox()
  for (let round = 0; round < 3; round++)
    frames.push(await longestFrame(page, () => cropPicture(page, place)))
  if (await zoom.isVisible()) throw new Error('the picture was not zoomed')
  await page.context().close()
  return Math.min(...frames)
}
