import {
  longestFrame,
  median,
  openPhone,
  scrollThrough,
  showPhotographs,
  slowDown,
  steer,
} from './measure.mjs'

const rowCount = 600

/** Down to the end, where further pages join, and nearly back. */
async function scrollFeed(bench) {
  const page = await openPhone(bench)
  await showPhotographs(page)
  await page.goto(bench.app.origin)
  await page.locator('article').first().waitFor()
  const before = await page.evaluate(async (rowCount) => {
    const count = () => document.querySelectorAll('article').length
    while (count() < rowCount) {
      ;[...document.querySelectorAll('article')].at(-1).scrollIntoView()
      await new Promise(requestAnimationFrame)
    }
    return count()
  }, rowCount)
  await slowDown(page)
  const frame = await longestFrame(page, () => scrollThrough(page, 20))
  const joined = (await page.locator('article').count()) - before
  if (!joined) throw new Error('no page joined the feed')
  await page.context().close()
  return frame
}

export async function longFeed(bench) {
  await steer(bench.app, 'reset')
  await steer(bench.app, 'set', { path: 'youthPrompt', value: false })
  await steer(bench.app, 'fill', { kind: 'posts', count: 2 * rowCount })
  const frames = []
  for (let round = 0; round < 5; round++) frames.push(await scrollFeed(bench))
  return median(frames)
}
