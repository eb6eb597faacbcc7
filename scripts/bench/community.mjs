import { median, openPhone, slowDown, steer } from './measure.mjs'

const title = '你们会为配角单独写小传吗'

/** From the touch to the end of the frame that shows the first text, by a reader who has looked at the feed for a moment. */
async function openPost(bench) {
  const page = await openPhone(bench)
  await slowDown(page)
  await page.goto(bench.app.origin)
  const post = page.locator('article').getByRole('button', { name: title }).first()
  await post.waitFor()
  await page.waitForTimeout(3000)
  const time = await post.evaluate(async (post) => {
    const start = performance.now()
    post.click()
    const view = () => document.querySelector('iframe')?.contentDocument.querySelector('.page-frame')
    while (!view()?.textContent.trim()) await new Promise(requestAnimationFrame)
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    return performance.now() - start
  })
  await page.context().close()
  return time
}

/** Milliseconds until a post of the writing community that is opened from the feed shows its first text, slowed 4 times. */
export async function firstPost(bench) {
  await steer(bench.app, 'set', { path: 'youthPrompt', value: false })
  const times = []
  for (let round = 0; round < 7; round++) times.push(await openPost(bench))
  return median(times)
}
