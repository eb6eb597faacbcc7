/*
 * Fills the local service with made-up characters and relations, opens their graph and compares
 * snapshots of its canvas until they stay the same.
 */
import { openPhone, slowDown, steer } from './measure.mjs'

const [people, ties] = [100, 150]

const byId = (count, make) =>
  Object.fromEntries(
    Array.from({ length: count }, (_, at) => [at + 1, { id: at + 1, novel_id: 1, ...make(at) }]),
  )

/** Returns the seconds until a graph of 100 characters and 150 relations stops moving, on a slow phone. */
export async function measureLargeGraph(bench) {
  await steer(bench.app, 'reset')
  const characters = byId(people, (at) => ({
    name: `人物${at + 1}`,
    identity: '船客',
    type: at < 5 ? 'protagonist' : 'supporting',
  }))
  // Both ends stay within the ids 1 to 100: for `at` = 149 the relation runs from 50 to 47. `to`
  // never equals `from`, because 6 * at + 3 is odd and so no multiple of 100.
  const relations = byId(ties, (at) => ({
    from: (at % people) + 1,
    to: ((at * 7 + 3) % people) + 1,
    relationship: '旧识',
    description: '',
    directional: at % 3 === 0,
  }))
  await steer(bench.app, 'set', { path: 'characters', value: characters })
  await steer(bench.app, 'set', { path: 'relations', value: relations })
  const page = await openPhone(bench)
  await page.goto(`${bench.app.origin}/#/pages/novel-detail/novel-detail?id=1&tab=characters`)
  await page.getByText('人物100').waitFor()
  await slowDown(page)
  const still = await page.evaluate(async () => {
    const start = performance.now()
    ;[...document.querySelectorAll('[role=tab]')].find((tab) => tab.textContent.trim() === '关系网').click()
    let picture = ''
    let changed = start
    // The graph counts as still after three seconds without a change. The result ends at the last
    // change, so this wait is not part of it.
    while (!picture || performance.now() - changed < 3000) {
      await new Promise((resolve) => setTimeout(resolve, 250))
      const drawn = document.querySelector('.graph canvas')?.toDataURL() ?? ''
      if (drawn === picture) continue
      picture = drawn
      changed = performance.now()
    }
    return (changed - start) / 1000
  })
  await page.context().close()
  return still
}
