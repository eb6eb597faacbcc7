import { longestFrame, openPhone, slowDown, steer } from './measure.mjs'

/**
 * Returns the longest frame, in milliseconds, while a finger moves a character's shoulder for two seconds on a slow
 * phone.
 */
export async function measureShoulderTurn(bench) {
  await steer(bench.app, 'reset')
  const page = await openPhone(bench)
  const query = 'edit=1&mode=add_portrait&character_id=1'
  await page.goto(`${bench.app.origin}/#/pages/co-create-character/co-create-character?${query}`)
  const shoulder = page.getByRole('button', { name: '左肩', exact: true })
  await shoulder.waitFor()
  const { x, y, width, height } = await page.getByRole('img', { name: '骨骼姿态' }).boundingBox()
  const [left, top] = [x + 0.412 * width, y + 0.295 * height]
  const session = await page.context().newCDPSession(page)
  const touch = (type, ...touchPoints) => session.send('Input.dispatchTouchEvent', { type, touchPoints })

  async function turn() {
    await touch('touchStart', { x: left, y: top })
    const start = Date.now()
    for (let time = 0; time < 2000; time = Date.now() - start) {
      await touch('touchMove', {
        x: left - 40 + Math.sin(time / 200) * 30,
        y: top + Math.cos(time / 200) * 60,
      })
      await page.waitForTimeout(8)
    }
    await touch('touchEnd')
  }

  await slowDown(page)
  // The shortest result counts, because other work on this machine can only make frames longer.
  const frames = []
  for (let round = 0; round < 3; round++) {
    frames.push(await longestFrame(page, turn))
    const isTurned = (await shoulder.getAttribute('aria-pressed')) === 'true'
    if (!isTurned) throw new Error('it was not the shoulder that turned')
    await page.getByRole('button', { name: '重置' }).click()
  }
  await page.context().close()
  return Math.min(...frames)
}
