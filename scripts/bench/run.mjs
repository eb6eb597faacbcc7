import { gzipSync } from 'node:zlib'
import { chromium } from '@playwright/test'
import vue from '@vitejs/plugin-vue'
import { build, preview } from 'vite'
import { turnedShoulder } from './character.mjs'
import { longReply } from './chat.mjs'
import { longComic } from './comic-reading.mjs'
import { draggedBubble, thickerFrame } from './comic-letters.mjs'
import { croppedPicture, paintedMask } from './comic.mjs'
import { firstPost } from './community.mjs'
import { manyCards } from './discover.mjs'
import { longFeed } from './feed.mjs'
import { largeGraph } from './graph.mjs'
import { longChapter, longStory } from './long-text.mjs'
import { longReel } from './manuscripts.mjs'
import { findPhone, median, openPhone, timeToText, watchMemory } from './measure.mjs'
import { longMeeting } from './meeting.mjs'
import { firstArticle, startAgainstEmpty } from './start.mjs'
import { longStream } from './stream.mjs'
import { manyWorks } from './works.mjs'
import { longNovel } from './workspace.mjs'
import { crowdedMap } from './world-map.mjs'

async function serve(options) {
  const server = await preview({ logLevel: 'warn', preview: { port: 0, host: '127.0.0.1' }, ...options })
  return { origin: `http://127.0.0.1:${server.httpServer.address().port}`, close: () => server.close() }
}

async function firstPageWeight(bench) {
  const page = await openPhone(bench, { signedIn: false })
  const bodies = []
  let drawn = false
  page.on('response', (reply) => {
    if (!drawn && ['script', 'stylesheet'].includes(reply.request().resourceType())) bodies.push(reply.body())
  })
  await timeToText(page, bench.app.origin, '首页')
  drawn = true
  const sizes = (await Promise.all(bodies)).map((body) => gzipSync(body).length)
  await page.context().close()
  return sizes.reduce((sum, size) => sum + size, 0) / 1024
}

async function openedPage(bench) {
  const page = await openPhone(bench, { signedIn: false })
  await page.goto(`${bench.app.origin}/#/pages/articles/articles`)
  const memory = await watchMemory(page)
  const openAndClose = () =>
    page.evaluate(async () => {
      const top = () =>
        [...document.querySelectorAll('[data-page]')].find((page) => page.offsetParent !== null)
      const until = async (path) => {
        while (top()?.dataset.page !== path) await new Promise(requestAnimationFrame)
      }
      const frame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
      const start = performance.now()
      ;[...top().querySelectorAll('button, a')].find((element) => element.innerText.includes('登录')).click()
      await until('pages/login/login')
      while (!top().querySelector('[aria-label="返回"]')) await new Promise(requestAnimationFrame)
      await frame()
      const time = performance.now() - start
      top().querySelector('[aria-label="返回"]').click()
      await until('pages/articles/articles')
      return time
    })
  await page.getByText('登录').first().waitFor()
  for (let round = 0; round < 10; round++) await openAndClose()
  const before = await memory()
  const times = []
  for (let round = 0; round < 200; round++) times.push(await openAndClose())
  const grown = (await memory()) - before
  await page.context().close()
  return { time: median(times), grown }
}

/** A small page of the bench's own, beside this file. */
async function buildPage(name) {
  const outDir = `.cache/bench/${name}`
  await build({
    configFile: false,
    root: `scripts/bench/${name}`,
    logLevel: 'warn',
    plugins: [vue()],
    build: { outDir: `../../../${outDir}`, emptyOutDir: true },
  })
  return serve({ configFile: false, build: { outDir } })
}

const frame = (what, measure) => [measure, [`longest frame while ${what}, on a slow phone`, 'ms', 50]]

/** Each measurement with its figures: what they say, their unit, the most they may be, and their name in its result. */
const measurements = [
  [firstPageWeight, ['script and style of the first page, gzip', 'KB', 150]],
  [
    startAgainstEmpty,
    ['home tab drawn, against an empty page, on a slow phone', 'times', 2.5, 'frame'],
    ['first row of its feed, against an empty page, on a slow phone', 'times', 5, 'row'],
  ],
  [firstArticle, ['first article opened from the feed, on a slow phone', 'ms', 180]],
  [firstPost, ['first post opened from the feed, in its frame, on a slow phone', 'ms', 300]],
  [
    openedPage,
    ['opening a page that is already loaded', 'ms', 50, 'time'],
    ['memory after 200 pages opened and closed', 'MB', 5, 'grown'],
  ],
  [
    longStream,
    ['1 MB of stream in 10,000 events', 'ms', 150, 'time'],
    ['memory that it holds near its end', 'MB', 0.1, 'kept'],
  ],
  frame('a feed of 600 rows scrolls and grows', longFeed),
  frame('400 cards to discover scroll and grow', manyCards),
  [
    manyWorks,
    ['creation centre with 500 works against 5, on a slow phone', 'times', 1.3, 'times'],
    ['longest frame while the list of 500 works scrolls, on a slow phone', 'ms', 50, 'frame'],
  ],
  [
    longNovel,
    ['a novel of 2,000 chapters opened against one of 20, on a slow phone', 'times', 1.5, 'times'],
    ['longest frame while its chapters scroll, on a slow phone', 'ms', 50, 'frame'],
  ],
  [
    longChapter,
    ['slowest tap while a long chapter arrives, on a slow phone', 'ms', 100, 'tap'],
    ['longest frame while typing in it, on a slow phone', 'ms', 50, 'frame'],
  ],
  [
    longStory,
    ['slowest tap while a story of 100,000 characters arrives, on a slow phone', 'ms', 150, 'tap'],
    ['longest frame while typing in it, on a slow phone', 'ms', 50, 'frame'],
  ],
  [largeGraph, ['a graph of 100 characters and 150 relations stands still, on a slow phone', 's', 10]],
  frame('a map with 200 places is moved and zoomed', crowdedMap),
  frame('a discussion of 300 lines types on', longMeeting),
  frame('a reply of 2,000 characters types on below 300 messages', longReply),
  frame('the shoulder of a character turns', turnedShoulder),
  frame("one of ten pictures of a comic's page is fitted into its slot", croppedPicture),
  frame("a part of a comic's picture is painted over", paintedMask),
  frame('one of twenty bubbles of a comic is dragged', draggedBubble),
  frame("the lines around a comic's page grow thicker", thickerFrame),
  frame('a comic of 60 pages is read to its end', longComic),
  frame('a reel of 200 manuscripts is swiped from end to end', longReel),
]

/** All figures, or those that name one of the words. */
export async function runBench(words) {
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
    await findPhone(bench)
    for (const [measure, ...figures] of measurements.filter(isAsked)) {
      const result = await measure(bench)
      for (const [name, unit, aim, key] of figures) {
        const value = key ? result[key] : result
        const good = value <= aim
        met &&= good
        console.log(`${good ? 'ok  ' : 'MISS'} ${name}: ${value.toFixed(2)} ${unit} (at most ${aim})`)
      }
    }
  } finally {
    await browser.close()
    await Promise.all([app, empty, stream].map((server) => server.close()))
  }
  return met
}
