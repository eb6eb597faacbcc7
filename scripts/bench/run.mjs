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
import { median, openPhone, timeToText, watchMemory } from './measure.mjs'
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

export async function runBench() {
  const outDir = '.cache/bench/app'
  await build({ logLevel: 'warn', build: { outDir } })
  const app = await serve({ build: { outDir } })
  const empty = await buildPage('empty')
  const stream = await buildPage('stream')
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM })
  const bench = { browser, app, empty, stream }

  let met = true
  const print = (name, value, unit, aim) => {
    const good = value <= aim
    met &&= good
    console.log(`${good ? 'ok  ' : 'MISS'} ${name}: ${value.toFixed(2)} ${unit} (at most ${aim})`)
  }
  try {
    print('script and style of the first page, gzip', await firstPageWeight(bench), 'KB', 150)
    const start = await startAgainstEmpty(bench)
    print('home tab drawn, against an empty page, slowed 4 times', start.frame, 'times', 2.5)
    print('first row of its feed, against an empty page, slowed 4 times', start.row, 'times', 5)
    print('first article opened from the feed, slowed 4 times', await firstArticle(bench), 'ms', 180)
    print('first post opened from the feed, in its frame, slowed 4 times', await firstPost(bench), 'ms', 300)
    const opened = await openedPage(bench)
    print('opening a page that is already loaded', opened.time, 'ms', 50)
    print('memory after 200 pages opened and closed', opened.grown, 'MB', 5)
    const text = await longStream(bench)
    print('1 MB of stream in 10,000 events', text.time, 'ms', 150)
    print('memory that it holds near its end', text.kept, 'MB', 0.1)
    print(
      'longest frame while a feed of 600 rows scrolls and grows, slowed 4 times',
      await longFeed(bench),
      'ms',
      50,
    )
    print(
      'longest frame while 400 cards to discover scroll and grow, slowed 4 times',
      await manyCards(bench),
      'ms',
      50,
    )
    const works = await manyWorks(bench)
    print('creation centre with 500 works against 5', works.times, 'times', 1.3)
    print('longest frame while the list of 500 works scrolls, slowed 4 times', works.frame, 'ms', 50)
    const novel = await longNovel(bench)
    print('a novel of 2,000 chapters opened against one of 20, slowed 4 times', novel.times, 'times', 1.5)
    print('longest frame while its chapters scroll, slowed 4 times', novel.frame, 'ms', 50)
    const chapter = await longChapter(bench)
    print('slowest tap while a long chapter arrives, slowed 4 times', chapter.tap, 'ms', 100)
    print('longest frame while typing in it, slowed 4 times', chapter.frame, 'ms', 50)
    const story = await longStory(bench)
    print('slowest tap while a story of 100,000 characters arrives, slowed 4 times', story.tap, 'ms', 150)
    print('longest frame while typing in it, slowed 4 times', story.frame, 'ms', 50)
    const still = await largeGraph(bench)
    print('a graph of 100 characters and 150 relations stands still, slowed 4 times', still, 's', 10)
    print(
      'longest frame while a map with 200 places is moved and zoomed, slowed 4 times',
      await crowdedMap(bench),
      'ms',
      50,
    )
    print(
      'longest frame while a discussion of 300 lines types on, slowed 4 times',
      await longMeeting(bench),
      'ms',
      50,
    )
    print(
      'longest frame while a reply of 2,000 characters types on below 300 messages, slowed 4 times',
      await longReply(bench),
      'ms',
      50,
    )
    print(
      'longest frame while the shoulder of a character turns, slowed 4 times',
      await turnedShoulder(bench),
      'ms',
      50,
    )
    print(
      'longest frame while one of ten pictures is fitted into its slot, slowed 4 times',
      await croppedPicture(bench),
      'ms',
      50,
    )
    print(
      'longest frame while a part of it is painted over, slowed 4 times',
      await paintedMask(bench),
      'ms',
      50,
    )
    print(
      'longest frame while one of twenty bubbles is dragged, slowed 4 times',
      await draggedBubble(bench),
      'ms',
      50,
    )
    print(
      'longest frame while the lines of its frame grow thicker, slowed 4 times',
      await thickerFrame(bench),
      'ms',
      50,
    )
    print(
      'longest frame while a comic of 60 pages is read to its end, slowed 4 times',
      await longComic(bench),
      'ms',
      50,
    )
    print(
      'longest frame while a reel of 200 manuscripts is swiped from end to end, slowed 4 times',
      await longReel(bench),
      'ms',
      50,
    )
  } finally {
    await browser.close()
    await Promise.all([app, empty, stream].map((server) => server.close()))
  }
  return met
}
