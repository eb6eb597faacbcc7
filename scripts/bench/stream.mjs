import { median, watchMemory } from './measure.mjs'

/**
 * Reads a stream of 10,000 events (1 MB) with the app's own code. Returns the time this takes, and by how many
 * megabytes the memory use has grown near the end of the stream.
 */
export async function measureStream({ browser, stream }) {
  const page = await browser.newPage()
  await page.goto(stream.origin)
  const memory = await watchMemory(page)
  await page.evaluate(() => window.readOn(100))
  const before = await memory()
  await page.evaluate(() => window.readOn(9800))
  const kept = (await memory()) - before

  const times = []
  for (let round = 0; round < 5; round++) {
    const { time, read } = await page.evaluate(() => window.timeStream())
    if (read !== 10_000) throw new Error(`${read} of 10000 events arrived whole`)
    times.push(time)
  }
  await page.close()
  return { time: median(times), kept }
}
