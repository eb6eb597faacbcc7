import { longestWhileGrowing, median, openPhone, showPhotographs, steer } from './measure.mjs'

const cardCount = 400

/** Scrolls from the middle of the list to its end, where more cards are loaded, and most of the way back. */
async function scrollCards(bench) {
  const page = await openPhone(bench)
  await showPhotographs(page)
  await page.goto(`${bench.app.origin}/#/pages/discover/discover?tab=world`)
  await page.locator('article').first().waitFor()
  const before = await page.evaluate(async (cardCount) => {
    const cards = () => [...document.querySelectorAll('article')]
    const frame = () => new Promise(requestAnimationFrame)
    while (cards().length < cardCount) {
      cards()[0].scrollIntoView()
      await frame()
      document.querySelector('[data-page] .more').scrollIntoView()
      await frame()
    }
    // Start close enough to the end of the list for the swipes below to reach it.
    cards()[cardCount / 2 - 20].scrollIntoView()
    await frame()
    return cards().length
  }, cardCount)
  return longestWhileGrowing(page, before)
}

/** Returns the longest frame, in milliseconds, while a list of 400 cards scrolls and loads more. */
export async function measureCardScrolling(bench) {
  await steer(bench.app, 'reset')
  await steer(bench.app, 'set', { path: 'youthPrompt', value: false })
  await steer(bench.app, 'fill', { kind: 'worlds', count: 2 * cardCount })
  const frames = []
  for (let round = 0; round < 5; round++) frames.push(await scrollCards(bench))
  return median(frames)
}
