import { median, openPhone, slowDown, steer } from './measure.mjs'

const post = { kind: 'manuscript', id: 201, title: '退潮以后', pin_priority: 1 }

/**
 * Returns the milliseconds from the tap on a post in the feed until the post is visible. The tap comes after three
 * seconds on the page, in which the app loads the community's iframe ahead.
 */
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
    // The text is in the document, but not on the screen yet: wait until the current frame is drawn.
    await new Promise((resolve) => setTimeout(resolve))
    return performance.now() - start
  }, post.title)
  await page.context().close()
  return time
}

/** Returns the milliseconds until a post of the writing community opens from the feed, on a slow phone. */
export async function measureFirstPost(bench) {
  await steer(bench.app, 'reset')
  await steer(bench.app, 'set', { path: 'youthPrompt', value: false })
  await steer(bench.app, 'set', { path: 'homePins', value: [post] })
  const times = []
  for (let round = 0; round < 7; round++) times.push(await openPost(bench))
  return median(times)
}
