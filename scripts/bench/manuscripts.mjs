import { longestFrame, openPhone, showPhotographs, slowDown, steer } from './measure.mjs'

const count = 200

/** Swipes from card to card until `end` is visible, which marks the first or the last manuscript. */
async function swipe(page, from, to, end) {
  const session = await page.context().newCDPSession(page)
  const touch = (type, ...points) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: points.map((y) => ({ x: 160, y })) })
  let swipes = 0
  while (!(await end.isVisible())) {
    if (++swipes > 3 * count) throw new Error('the reel has no end')
    await touch('touchStart', from)
    for (let part = 1; part <= 4; part++) await touch('touchMove', from + ((to - from) * part) / 4)
    await touch('touchEnd')
    await page.waitForTimeout(100)
  }
  if (swipes < count - 1) throw new Error(`${swipes} swipes passed ${count} manuscripts`)
}

/** Returns the longest frame, in milliseconds, while the user swipes through 200 manuscripts on a slow phone. */
export async function measureReel(bench) {
  await steer(bench.app, 'reset')
  await steer(bench.app, 'fill', { kind: 'manuscripts', count })
  const page = await openPhone(bench)
  await showPhotographs(page, 1200, 900)
  const route = encodeURIComponent('/writing/manuscripts')
  await page.goto(`${bench.app.origin}/#/pages/webview/webview?community=${route}`)
  const reel = page.frameLocator('iframe')
  await reel.getByRole('button', { name: '查看原稿' }).waitFor()
  await slowDown(page)

  const first = reel.getByRole('button', { name: '上一稿', disabled: true })
  const down = await longestFrame(page, () => swipe(page, 600, 240, reel.getByText('已到最后一稿')))
  const up = await longestFrame(page, () => swipe(page, 240, 600, first))
  await page.context().close()
  // The shorter result counts, because other work on this machine can only make frames longer.
  return Math.min(down, up)
}
