import { gzipSync } from 'node:zlib'
import { chromium } from '@playwright/test'
import vue from '@vitejs/plugin-vue'
import { build, preview } from 'vite'

const phone = { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, hasTouch: true, locale: 'zh-CN' }
const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

async function serve(options) {
  const server = await preview({ logLevel: 'warn', preview: { port: 0, host: '127.0.0.1' }, ...options })
  return { origin: `http://127.0.0.1:${server.httpServer.address().port}`, close: () => server.close() }
}

/** Resolves with the milliseconds from the start of the navigation to the frame that shows the text. */
const whenDrawn = (text) => `new Promise((resolve) => {
  const look = () => document.body?.innerText.includes(${JSON.stringify(text)})
    ? requestAnimationFrame(() => setTimeout(() => resolve(performance.now())))
    : requestAnimationFrame(look)
  look()
})`

async function slowed(page, rate) {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate })
  return session
}

async function timeToText(browser, url, text) {
  const context = await browser.newContext(phone)
  const page = await context.newPage()
  await slowed(page, 4)
  await page.goto(url, { waitUntil: 'commit' })
  const time = await page.evaluate(whenDrawn(text))
  await context.close()
  return time
}

async function firstPageWeight({ browser, app }) {
  const context = await browser.newContext(phone)
  const page = await context.newPage()
  const bodies = []
  let drawn = false
  page.on('response', (reply) => {
    if (!drawn && ['script', 'stylesheet'].includes(reply.request().resourceType())) bodies.push(reply.body())
  })
  await page.goto(app.origin, { waitUntil: 'commit' })
  await page.evaluate(whenDrawn('首页'))
  drawn = true
  const sizes = (await Promise.all(bodies)).map((body) => gzipSync(body).length)
  await context.close()
  return sizes.reduce((sum, size) => sum + size, 0) / 1024
}

async function startAgainstEmpty({ browser, app, empty }) {
  const ours = []
  const bare = []
  for (let round = 0; round < 11; round++) {
    bare.push(await timeToText(browser, empty.origin, '空白'))
    ours.push(await timeToText(browser, app.origin, '首页'))
  }
  return median(ours) / median(bare)
}

async function openedPage({ browser, app }) {
  const context = await browser.newContext(phone)
  const page = await context.newPage()
  await page.goto(`${app.origin}/#/pages/profile/profile`)
  const session = await page.context().newCDPSession(page)
  const memory = async () => {
    for (let round = 0; round < 3; round++) await session.send('HeapProfiler.collectGarbage')
    const { usedSize } = await session.send('Runtime.getHeapUsage')
    return usedSize / 1024 / 1024
  }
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
      await until('pages/profile/profile')
      return time
    })
  await page.getByText('登录').first().waitFor()
  for (let round = 0; round < 10; round++) await openAndClose()
  const before = await memory()
  const times = []
  for (let round = 0; round < 200; round++) times.push(await openAndClose())
  const grown = (await memory()) - before
  await context.close()
  return { time: median(times), grown }
}

export async function runBench() {
  const outDir = '.cache/bench/app'
  const emptyDir = '.cache/bench/empty'
  await build({ logLevel: 'warn', build: { outDir } })
  await build({
    configFile: false,
    root: 'scripts/bench/empty',
    logLevel: 'warn',
    plugins: [vue()],
    build: { outDir: `../../../${emptyDir}`, emptyOutDir: true },
  })
  const app = await serve({ build: { outDir } })
  const empty = await serve({ configFile: false, build: { outDir: emptyDir } })
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM })
  const bench = { browser, app, empty }

  let met = true
  const print = (name, value, unit, aim) => {
    const good = value <= aim
    met &&= good
    console.log(`${good ? 'ok  ' : 'MISS'} ${name}: ${value.toFixed(2)} ${unit} (at most ${aim})`)
  }
  try {
    print('script and style of the first page, gzip', await firstPageWeight(bench), 'KB', 150)
    print(
      'first tab drawn, against an empty page, processor slowed 4 times',
      await startAgainstEmpty(bench),
      'times',
      2,
    )
    const opened = await openedPage(bench)
    print('opening a page that is already loaded', opened.time, 'ms', 50)
    print('memory after 200 pages opened and closed', opened.grown, 'MB', 5)
  } finally {
    await browser.close()
    await Promise.all([app.close(), empty.close()])
  }
  return met
}
