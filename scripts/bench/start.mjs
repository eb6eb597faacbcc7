import { median, openPhone, showPhotographs, slowDown, steer, timeStart } from './measure.mjs'

/**
 * Measures how long the home tab and the first row of its feed take to appear, as a multiple of the time for an empty
 * page.
 */
export async function measureStart(bench) {
  const [empty, frame, row] = [[], [], []]
  for (let round = 0; round < 11; round++) {
    empty.push(await timeStart(bench, bench.empty.origin, '空白'))
    frame.push(await timeStart(bench, bench.app.origin, '首页'))
    row.push(await timeStart(bench, bench.app.origin, '', 'article'))
  }
  return { frame: median(frame) / median(empty), row: median(row) / median(empty) }
}

const title = '开篇三百字'

/**
 * Returns the milliseconds from the tap on an article in the feed until the article is visible. The tap comes after
 * three seconds on the page, in which the app loads other pages ahead.
 */
async function openArticle(bench) {
  const page = await openPhone(bench)
  await showPhotographs(page)
  await slowDown(page)
  await page.goto(bench.app.origin)
  const row = page.locator('article').getByRole('button', { name: title })
  await row.waitFor()
  await page.waitForTimeout(3000)
  const time = await row.evaluate(async (row, title) => {
    const start = performance.now()
    row.click()
    const shown = () =>
      document.querySelector('[data-page="pages/article-detail/article-detail"]')?.textContent.includes(title)
    while (!shown()) await new Promise(requestAnimationFrame)
    // The text is in the document, but not on the screen yet: wait until the current frame is drawn.
    await new Promise((resolve) => setTimeout(resolve))
    return performance.now() - start
  }, title)
  await page.context().close()
  return time
}

/** Returns the milliseconds until an article opens from the feed, on a slow phone. */
export async function measureFirstArticle(bench) {
  await steer(bench.app, 'set', { path: 'youthPrompt', value: false })
  const times = []
  for (let round = 0; round < 7; round++) times.push(await openArticle(bench))
  return median(times)
}
