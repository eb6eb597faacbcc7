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

/** The whole list scrolled through for the first time, while its cards are still arriving. */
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

export async function manyWorks(bench) {
  const few = await timeWith(bench, 5)
  const many = await timeWith(bench, 500)
  const frames = []
  for (let round = 0; round < 5; round++) frames.push(await scrollList(bench))
  return { times: many / few, frame: median(frames) }
}
