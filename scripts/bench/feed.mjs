import { longestWhileGrowing, median, openPhone, showPhotographs, steer } from './measure.mjs'

const rowCount = 600

/** Scrolls to the end of the feed, where more rows are loaded, and most of the way back. */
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
  return longestWhileGrowing(page, before)
}

/** Returns the longest frame, in milliseconds, while a feed of 600 rows scrolls and loads more. */
export async function measureFeedScrolling(bench) {
  await steer(bench.app, 'reset')
  await steer(bench.app, 'set', { path: 'youthPrompt', value: false })
  await steer(bench.app, 'fill', { kind: 'posts', count: 2 * rowCount })
  const frames = []
  for (let round = 0; round < 5; round++) frames.push(await scrollFeed(bench))
  return median(frames)
}
