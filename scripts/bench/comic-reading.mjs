/*
 * Reads the same comic three times, each time in a fresh browser context, and returns the median
 * of the longest frames. The chapter's reply is queued before the page opens, so that the reader
 * finds it when it loads.
 */
import {
  longestFrame,
  median,
  openPhone,
  scrollThrough,
  showPhotographs,
  slowDown,
  steer,
} from './measure.mjs'

const length = 60
const panels = Array.from({ length }, (_, at) => ({ image_url: `/uploads/drawn/768x1344/title/${at}.svg` }))
const reply = { code: 200, data: { comic: { title: '长夜渡' }, panels } }

async function readToItsEnd(bench) {
  await steer(bench.app, 'next', { file: 'comic.php', action: 'get_chapter_comic', body: reply })
  const page = await openPhone(bench)
  await showPhotographs(page, 768, 1344)
  await page.goto(`${bench.app.origin}/#/pages/comic-reader/comic-reader?chapter_id=1`)
  const pictures = page.locator('main img')
  await pictures.first().waitFor()
  await slowDown(page)
  const frame = await longestFrame(page, async () => {
    // Each call makes 20 flicks down and 6 back up, so the page moves on until all 60 pictures are
    // in the document.
    while ((await pictures.count()) < length) await scrollThrough(page, 20)
  })
  await page.context().close()
  return frame
}

/** Returns the longest frame, in milliseconds, while a reader scrolls through a comic of 60 pages on a slow phone. */
export async function measureComicReading(bench) {
  await steer(bench.app, 'reset')
  const frames = []
  for (let round = 0; round < 3; round++) frames.push(await readToItsEnd(bench))
  return median(frames)
}
