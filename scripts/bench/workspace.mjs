import { longestFrame, median, openPhone, scrollThrough, slowDown, steer } from './measure.mjs'

const [many, few] = [1, 2]

/** Returns the milliseconds from opening a novel until its chapters are visible. */
const timeToChapters = (page, novel) =>
  page.evaluate(async (novel) => {
    const frame = () => new Promise(requestAnimationFrame)
    const shown = (selector) =>
      [...document.querySelectorAll(selector)].some((element) => element.offsetParent !== null)
    location.hash = '#/pages/tutorial/tutorial'
    while (!shown('[data-page="pages/tutorial/tutorial"]')) await frame()
    const start = performance.now()
    location.hash = `#/pages/novel-detail/novel-detail?id=${novel}`
    while (!shown('[data-page="pages/novel-detail/novel-detail"] li button')) await frame()
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    return performance.now() - start
  }, novel)

async function measureWith(bench, volumes) {
  await steer(bench.app, 'reset')
  await steer(bench.app, 'fill', { kind: 'chapters', novel: many, count: 2000, volumes })
  await steer(bench.app, 'fill', { kind: 'chapters', novel: few, count: 20, volumes })
  const page = await openPhone(bench)
  await page.goto(`${bench.app.origin}/#/pages/tutorial/tutorial`)
  await slowDown(page)
  await timeToChapters(page, few)
  const times = { [many]: [], [few]: [] }
  for (let round = 0; round < 9; round++)
    for (const novel of [few, many]) times[novel].push(await timeToChapters(page, novel))
  // The shortest result counts, because other work on this machine can only make frames longer.
  const frames = []
  for (let round = 0; round < 3; round++) frames.push(await longestFrame(page, () => scrollThrough(page, 25)))
  await page.context().close()
  return { times: median(times[many]) / median(times[few]), frame: Math.min(...frames) }
}

/**
 * Returns how many times longer a novel of 2,000 chapters takes to open than a novel of 20 chapters (`times`), and
 * the longest time between two screen updates while the long novel scrolls (`frame`). Novels without volumes and
 * novels with four volumes are measured, and the worse results count.
 */
export async function measureLongNovel(bench) {
  const [list, volumes] = [await measureWith(bench, 0), await measureWith(bench, 4)]
  return { times: Math.max(list.times, volumes.times), frame: Math.max(list.frame, volumes.frame) }
}
