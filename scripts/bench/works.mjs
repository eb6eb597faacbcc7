import {
  longestFrame,
  median,
  openPhone,
  scrollThrough,
  showPhotographs,
  slowDown,
  steer,
  timeToText,
} from './measure.mjs'

async function timeWith(bench, count) {
  await steer(bench.app, 'reset')
  await steer(bench.app, 'fill', { kind: 'works', count })
  const times = []
  for (let round = 0; round < 5; round++) {
    const page = await openPhone(bench)
    await slowDown(page)
    times.push(await timeToText(page, `${bench.app.origin}/#/pages/novels/novels`, '开始创作'))
    await page.context().close()
  }
  return median(times)
}

/**
 * Returns the longest frame, in milliseconds, while the list of works is scrolled for the first time, when its cards
 * are still being added.
 */
async function scrollList(bench) {
  const page = await openPhone(bench)
  await showPhotographs(page)
  await page.goto(`${bench.app.origin}/#/pages/novel-list/novel-list`)
  await page.getByText('长夜渡').first().waitFor()
  await slowDown(page)
  const frame = await longestFrame(page, () => scrollThrough(page))
  await page.context().close()
  return frame
}

/**
 * Compares how fast the creation centre opens with 500 works and with 5, and measures how the list of 500 works
 * scrolls.
 */
export async function measureManyWorks(bench) {
  const few = await timeWith(bench, 5)
  const many = await timeWith(bench, 500)
  const frames = []
  for (let round = 0; round < 5; round++) frames.push(await scrollList(bench))
  return { times: many / few, frame: median(frames) }
}
