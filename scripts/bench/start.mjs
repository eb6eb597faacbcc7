import { median, openPhone, showPhotographs, slowDown, steer, timeStart } from './measure.mjs'

/** The home tab and the first row of its feed, each as so many times an empty page, on a slow phone. */
export async function startAgainstEmpty(bench) {
  const [empty, frame, row] = [[], [], []]
  for (let round = 0; round < 11; round++) {
    empty.push(await timeStart(bench, bench.empty.origin, '空白'))
    frame.push(await timeStart(bench, bench.app.origin, '首页'))
    row.push(await timeStart(bench, bench.app.origin, '', 'article'))
  }
  return { frame: median(frame) / median(empty), row: median(row) / median(empty) }
}

const title = '开篇三百字'

/** From the touch to the end of the frame that shows the article, by a reader who has looked at the feed for a moment. */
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
    // It stands in a frame that is being drawn.
    await new Promise((resolve) => setTimeout(resolve))
    return performance.now() - start
  }, title)
  await page.context().close()
  return time
}

/** Milliseconds until the first article stands there that is opened from the feed, on a slow phone. */
export async function firstArticle(bench) {
  await steer(bench.app, 'set', { path: 'youthPrompt', value: false })
  const times = []
  for (let round = 0; round < 7; round++) times.push(await openArticle(bench))
  return median(times)
}
