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

/** The creation centre with 500 works against 5, and the whole list scrolled through. */
export async function manyWorks(bench) {
  const few = await timeWith(bench, 5)
  const many = await timeWith(bench, 500)
  const page = await openPhone(bench)
  await showPhotographs(page)
  await page.goto(`${bench.app.origin}/#/pages/novel-list/novel-list`)
  await page.getByText('长夜渡').first().waitFor()
  await slowDown(page)
  const frame = await longestFrame(page, () => scrollThrough(page))
  await page.context().close()
  return { times: many / few, frame }
}
