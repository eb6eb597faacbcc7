/*
 * Builds the app and two small test pages, serves each from its own local port and measures them
 * in one shared browser. The `bench` object carries the browser and the servers to every measuring
 * function. `runBench` sets the slowdown first, then walks through the `measurements` table, where
 * each function stands before the figures that are read from its result. Each figure is printed
 * beside its limit, and one miss makes the whole run count as failed.
 */
import { gzipSync } from 'node:zlib'
import { chromium } from '@playwright/test'
import vue from '@vitejs/plugin-vue'
import { build, preview } from 'vite'
import { measureShoulderTurn } from './character.mjs'
import { measureLongReply } from './chat.mjs'
import { measureComicReading } from './comic-reading.mjs'
import { measureBubbleDrag, measureLineThickness } from './comic-letters.mjs'
import { measureCropping, measureMaskPainting } from './comic.mjs'
import { measureFirstPost } from './community.mjs'
import { measureCardScrolling } from './discover.mjs'
import { measureFeedScrolling } from './feed.mjs'
import { measureLargeGraph } from './graph.mjs'
import { measureLongChapter, measureLongStory } from './long-text.mjs'
import { measureReel } from './manuscripts.mjs'
import { calibrateSlowdown, median, openPhone, timeToText, watchMemory } from './measure.mjs'
import { measureLongMeeting } from './meeting.mjs'
import { measureFirstArticle, measureStart } from './start.mjs'
import { measureStream } from './stream.mjs'
import { measureManyWorks } from './works.mjs'
import { measureLongNovel } from './workspace.mjs'
import { measureLargeMap } from './world-map.mjs'

/**
 * Port 0 lets the system pick a free port, so several servers can run side by side. The real port
 * is known only once the server listens, which is why the origin is read from its address.
 */
async function serve(options) {
  const server = await preview({ logLevel: 'warn', preview: { port: 0, host: '127.0.0.1' }, ...options })
  return { origin: `http://127.0.0.1:${server.httpServer.address().port}`, close: () => server.close() }
}

/** Returns the kilobytes of script and CSS, compressed with gzip, that are loaded until the first page is visible. */
async function measureFirstPageSize(bench) {
  const page = await openPhone(bench, { signedIn: false })
  const bodies = []
  let drawn = false
  // The promises are collected without waiting, as the page is still loading. They are awaited
  // before the context closes, because a body can no longer be fetched after that.
  page.on('response', (reply) => {
    if (!drawn && ['script', 'stylesheet'].includes(reply.request().resourceType())) bodies.push(reply.body())
  })
  await timeToText(page, bench.app.origin, '首页')
  // From here on the listener ignores scripts and styles that the app loads later, after the first
  // page is visible.
  drawn = true
  const sizes = (await Promise.all(bodies)).map((body) => gzipSync(body).length)
  await page.context().close()
  return sizes.reduce((sum, size) => sum + size, 0) / 1024
}

/**
 * Opens and closes the login page 200 times. Returns the median time it takes to open, and by how much the memory use
 * has grown.
 */
async function measurePageOpening(bench) {
  const page = await openPhone(bench, { signedIn: false })
  await page.goto(`${bench.app.origin}/#/pages/articles/articles`)
  const memory = await watchMemory(page)
  const openAndClose = () =>
    page.evaluate(async () => {
      // Several pages can be in the document at once. `offsetParent` is null for an element that
      // is not displayed, so this finds the first page that is shown.
      const top = () =>
        [...document.querySelectorAll('[data-page]')].find((page) => page.offsetParent !== null)
      const until = async (path) => {
        while (top()?.dataset.page !== path) await new Promise(requestAnimationFrame)
      }
      // A timeout set inside a frame callback normally runs after that frame has been drawn, so
      // the measured time includes the drawing.
      const frame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
      const start = performance.now()
      ;[...top().querySelectorAll('button, a')].find((element) => element.innerText.includes('登录')).click()
      await until('pages/login/login')
      // The login page can be in place before its back button is. The button has to exist, because
      // it is clicked below.
      while (!top().querySelector('[aria-label="返回"]')) await new Promise(requestAnimationFrame)
      await frame()
      // The clock stops before the page is closed again, so the way back does not count.
      const time = performance.now() - start
      top().querySelector('[aria-label="返回"]').click()
      // The next round looks for the login button on the visible page, so the articles page has to
      // be back before this one ends.
      await until('pages/articles/articles')
      return time
    })
  await page.getByText('登录').first().waitFor()
  // These rounds are not measured. They load the code of the login page and fill caches, which
  // would otherwise appear as a slow opening and as growth of the memory.
  for (let round = 0; round < 10; round++) await openAndClose()
  const before = await memory()
  const times = []
  for (let round = 0; round < 200; round++) times.push(await openAndClose())
  const grown = (await memory()) - before
  await page.context().close()
  return { time: median(times), grown }
}

/** Builds and serves one of the small test pages beside this file, such as `empty/`. */
async function buildPage(name) {
  // The same folder is named twice. The build resolves it from the page's own root, three levels
  // down, while `serve` gets no root and resolves it from the working directory.
  const outDir = `.cache/bench/${name}`
  // The app's own Vite configuration is left out, so the Vue plugin has to be given here.
  // `emptyOutDir` is set because Vite does not clear a folder outside the root by itself.
  await build({
    configFile: false,
    root: `scripts/bench/${name}`,
    logLevel: 'warn',
    plugins: [vue()],
    build: { outDir: `../../../${outDir}`, emptyOutDir: true },
  })
  return serve({ configFile: false, build: { outDir } })
}

/**
 * Makes a row for `measurements` whose function returns a plain number. That is why the figure has
 * no fourth item.
 */
const longestFrameWhile = (what, measure) => [
  measure,
  [`longest frame while ${what}, on a slow phone`, 'ms', 50],
]

/**
 * The functions that measure the app. Behind each function stands what it measures: a description, the unit and the
 * upper limit. If a function returns an object with several values, a fourth item names the property to read.
 */
const measurements = [
  [measureFirstPageSize, ['script and CSS of the first page, compressed with gzip', 'KB', 150]],
  [
    measureStart,
    ['home tab visible, compared with an empty page, on a slow phone', 'times', 2.5, 'frame'],
    ['first row of its feed visible, compared with an empty page, on a slow phone', 'times', 5, 'row'],
  ],
  [measureFirstArticle, ['first article opened from the feed, on a slow phone', 'ms', 180]],
  [measureFirstPost, ['first community post opened from the feed, on a slow phone', 'ms', 300]],
  [
    measurePageOpening,
    ['opening a page that is already loaded', 'ms', 50, 'time'],
    ['memory after 200 pages opened and closed', 'MB', 5, 'grown'],
  ],
  [
    measureStream,
    ['reading a stream of 1 MB in 10,000 events', 'ms', 150, 'time'],
    ['memory in use near the end of that stream', 'MB', 0.1, 'kept'],
  ],
  longestFrameWhile('a feed of 600 rows scrolls and grows', measureFeedScrolling),
  longestFrameWhile('400 cards to discover scroll and grow', measureCardScrolling),
  [
    measureManyWorks,
    ['opening the creation centre with 500 works, compared with 5, on a slow phone', 'times', 1.3, 'times'],
    ['longest frame while the list of 500 works scrolls, on a slow phone', 'ms', 50, 'frame'],
  ],
  [
    measureLongNovel,
    ['opening a novel of 2,000 chapters, compared with 20, on a slow phone', 'times', 1.5, 'times'],
    ['longest frame while its chapters scroll, on a slow phone', 'ms', 50, 'frame'],
  ],
  [
    measureLongChapter,
    ['slowest tap while a long chapter arrives, on a slow phone', 'ms', 100, 'tap'],
    ['longest frame while typing in it, on a slow phone', 'ms', 50, 'frame'],
  ],
  [
    measureLongStory,
    ['slowest tap while a story of 100,000 characters arrives, on a slow phone', 'ms', 150, 'tap'],
    ['longest frame while typing in it, on a slow phone', 'ms', 50, 'frame'],
  ],
  [
    measureLargeGraph,
    ['time until a graph of 100 characters and 150 relations stops moving, on a slow phone', 's', 10],
  ],
  longestFrameWhile('a map with 200 places is moved and zoomed', measureLargeMap),
  longestFrameWhile('a discussion of 300 lines appears letter by letter', measureLongMeeting),
  longestFrameWhile('a reply of 2,000 characters appears below 300 messages', measureLongReply),
  longestFrameWhile('the shoulder of a character turns', measureShoulderTurn),
  longestFrameWhile("one of ten pictures of a comic's page is fitted into its slot", measureCropping),
  longestFrameWhile("a part of a comic's picture is painted over", measureMaskPainting),
  longestFrameWhile('one of twenty bubbles of a comic is dragged', measureBubbleDrag),
  longestFrameWhile("the lines around a comic's page grow thicker", measureLineThickness),
  longestFrameWhile('a comic of 60 pages is read to its end', measureComicReading),
  longestFrameWhile('a reel of 200 manuscripts is swiped from end to end', measureReel),
]

/**
 * Runs all measurements, or only those whose description contains one of `words`. Resolves with whether all limits
 * were met.
 */
export async function runBench(words) {
  // A row runs as a whole: if a word matches one of its figures, the others are measured and
  // printed too. Asking for "memory after" therefore also reports the time to open a page. Upper
  // and lower case matter, and an empty list selects every row.
  const isAsked = ([, ...figures]) =>
    !words.length || figures.some(([name]) => words.some((word) => name.includes(word)))

  const outDir = '.cache/bench/app'
  await build({ logLevel: 'warn', build: { outDir } })
  const app = await serve({ build: { outDir } })
  const empty = await buildPage('empty')
  const stream = await buildPage('stream')
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM })

  let met = true
  try {
    const bench = { browser, app, empty, stream }
    // This has to come before the measurements, because `slowDown` uses a factor of 1 until it is
    // calibrated. It needs the empty page's server.
    await calibrateSlowdown(bench)
    // One function runs after the other, so that they do not compete for the processor and
    // lengthen each other's frames.
    for (const [measure, ...figures] of measurements.filter(isAsked)) {
      const result = await measure(bench)
      for (const [name, unit, aim, key] of figures) {
        // With a key such as `tap`, the value is read from the returned object; without one, the
        // result itself is the number.
        const value = key ? result[key] : result
        // The limit itself still passes: a frame of 50 ms meets a limit of 50.
        const good = value <= aim
        // Once false, `met` stays false, but the loop goes on, so a miss does not hide the figures
        // after it.
        met &&= good
        console.log(`${good ? 'ok  ' : 'MISS'} ${name}: ${value.toFixed(2)} ${unit} (at most ${aim})`)
      }
    }
  } finally {
    // This also runs when a measurement throws. The error ends the remaining measurements and then
    // reaches the caller instead of a result.
    await browser.close()
    await Promise.all([app, empty, stream].map((server) => server.close()))
  }
  return met
}
