import { median, openPhone, slowDown, steer } from './measure.mjs'

const post = { kind: 'manuscript', id: 201, title: '退潮以后', pin_priority: 1 }

/** From the touch to the end of the frame that shows the post, by a reader who has looked at the feed for a moment. */
async function openPost(bench) {
  const page = await openPhone(bench)
  await slowDown(page)
  await page.goto(bench.app.origin)
  const row = page.locator('article').getByRole('button', { name: post.title }).first()
  await row.waitFor()
  await page.waitForTimeout(3000)
  const time = await row.evaluate(async (row, title) => {
    const start = performance.now()
    row.click()
    const view = () => document.querySelector('iframe')?.contentDocument.querySelector('.page-frame')
    while (!view()?.textContent.includes(title)) await new Promise(requestAnimationFrame)
    // It stands in a frame that is being drawn.
    await new Promise((resolve) => setTimeout(resolve))
    return performance.now() - start
  }, post.title)
  await page.context().close()
  return time
}

/** Milliseconds until a post of the writing community that is opened from the feed stands in its frame, on a slow phone. */
export async function firstPost(bench) {
  await steer(bench.app, 'reset')
  await steer(bench.app, 'set', { path: 'youthPrompt', value: false })
  await steer(bench.app, 'set', { path: 'homePins', value: [post] })
  const times = []
  for (let round = 0; round < 7; round++) times.push(await openPost(bench))
  return median(times)
}
