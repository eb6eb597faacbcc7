import { longestFrame, openPhone, showPhotographs, slowDown, steer } from './measure.mjs'

const places = Array.from({ length: 200 }, (_, at) => ({
  name: `地标${at + 1}`,
  x_pct: 4 + (at % 14) * 7,
  y_pct: 4 + Math.floor(at / 14) * 6.5,
}))

/** Drags the map to and fro with one finger, then zooms in and out with two. */
async function panAndPinch(page) {
  const session = await page.context().newCDPSession(page)
  const touch = (type, ...touchPoints) => session.send('Input.dispatchTouchEvent', { type, touchPoints })
  const gesture = async (fingersAt) => {
    await touch('touchStart', ...fingersAt(0))
    for (let step = 1; step <= 90; step++) {
      await touch('touchMove', ...fingersAt(Math.sin(step / 15)))
      await page.waitForTimeout(8)
    }
    await touch('touchEnd')
  }
  await gesture((offset) => [{ x: 195 + offset * 150, y: 420 + offset * 250 }])
  await gesture((offset) => [
    { x: 130 - offset * 90, y: 420 },
    { x: 260 + offset * 90, y: 420 },
  ])
}

/** Returns the longest frame, in milliseconds, while a map with 200 places is dragged and zoomed on a slow phone. */
export async function measureLargeMap(bench) {
  await steer(bench.app, 'reset')
  const markers = { file: 'worldview.php', action: 'get_map_markers' }
  await steer(bench.app, 'next', { ...markers, body: { code: 200, data: { markers: places } } })
  const page = await openPhone(bench)
  await showPhotographs(page, 1365, 1024)
  await page.goto(`${bench.app.origin}/#/pages/world-detail/world-detail?id=1`)
  await page.getByRole('button', { name: '查看完整地图' }).click()
  await page.getByRole('button', { name: '地标200' }).waitFor()
  await slowDown(page)
  // The shortest result counts, because other work on this machine can only make frames longer.
  const frames = []
  for (let round = 0; round < 3; round++) frames.push(await longestFrame(page, () => panAndPinch(page)))
  await page.context().close()
  return Math.min(...frames)
}
