/** Shared by all measurements: a simulated slow phone, requests that steer the local service, and timers. */
export const phone = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  hasTouch: true,
  locale: 'zh-CN',
}
export const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

export async function post(url, body = {}) {
  const reply = await fetch(url, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  })
  if (!reply.ok) throw new Error(`${url}: ${reply.status} ${await reply.text()}`)
  return reply.json()
}

export const steer = (app, what, body) => post(`${app.origin}/__service/${what}`, body)

/** How many times slower the simulated phone is than this machine. Set by `calibrateSlowdown`. */
let slowness = 1

export async function slowDown(page) {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowness })
}

/** Returns a function that collects garbage and resolves with the memory in use, in megabytes. */
export async function watchMemory(page) {
  const session = await page.context().newCDPSession(page)
  return async () => {
    for (let round = 0; round < 3; round++) await session.send('HeapProfiler.collectGarbage')
    const { usedSize } = await session.send('Runtime.getHeapUsage')
    return usedSize / 1024 / 1024
  }
}

/** Opens an empty page in a new browser context, by default signed in as the demo user. */
export async function openPhone({ browser, app }, { signedIn = true } = {}) {
  const context = await browser.newContext(phone)
  const page = await context.newPage()
  if (signedIn) {
    const login = { username: '13800000000', password: 'quillmere' }
    const { data } = await post(`${app.origin}/api/index.php?action=login`, login)
    await page.addInitScript(({ token, user }) => {
      localStorage.setItem('token', JSON.stringify(token))
      localStorage.setItem('user', JSON.stringify(user))
    }, data)
  }
  return page
}

/**
 * Returns the milliseconds from the start of the navigation until `text` is visible in the first element that matches
 * `within`.
 */
export async function timeToText(page, url, text, within = 'body') {
  await page.addInitScript(
    ([text, within]) => {
      window.drawn = new Promise((resolve) => {
        const look = () => {
          if (!document.querySelector(within)?.textContent.includes(text)) return
          watch.disconnect()
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now())))
        }
        const watch = new MutationObserver(look)
        watch.observe(document, { childList: true, subtree: true, characterData: true })
      })
    },
    [text, within],
  )
  await page.goto('about:blank')
  await page.goto(url, { waitUntil: 'commit' })
  return page.evaluate(() => window.drawn)
}

export async function timeStart(bench, origin, text, within) {
  const page = await openPhone(bench, { signedIn: false })
  await slowDown(page)
  const time = await timeToText(page, origin, text, within)
  await page.context().close()
  return time
}

/**
 * Chooses how much the processor is slowed down: an empty page has to take 100 ms to appear. This makes the results
 * of fast and slow machines comparable.
 */
export async function calibrateSlowdown(bench) {
  const times = []
  for (let round = 0; round < 11; round++) times.push(await timeStart(bench, bench.empty.origin, '空白'))
  slowness = Math.max(1, 100 / median(times))
  console.log(`The processor is slowed ${slowness.toFixed(1)} times.`)
}

/**
 * Returns the longest time between two frames while `action` runs. It is rounded to whole milliseconds, because frame
 * times always vary a little.
 */
export async function longestFrame(page, action) {
  await page.evaluate(() => {
    window.frames = []
    let last = performance.now()
    const note = (now) => {
      window.frames.push(now - last)
      last = now
      window.noting = requestAnimationFrame(note)
    }
    requestAnimationFrame(note)
  })
  await action()
  return page.evaluate(
    () => (cancelAnimationFrame(window.noting), Math.round(Math.max(...window.frames.slice(1)))),
  )
}

/** Scrolls the visible page down and most of the way back up, with one swipe after the other. */
export async function scrollThrough(page, flicks = 40) {
  const session = await page.context().newCDPSession(page)
  const touch = (type, ...points) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: points.map((y) => ({ x: 200, y })) })
  const flick = async (from, to) => {
    await touch('touchStart', from)
    for (let part = 1; part <= 8; part++) {
      await touch('touchMove', from + ((to - from) * part) / 8)
      await page.waitForTimeout(4)
    }
    await touch('touchEnd')
    await page.waitForTimeout(30)
  }
  for (let count = 0; count < flicks; count++) await flick(750, 190)
  for (let count = 0; count < flicks * 0.3; count++) await flick(190, 750)
}

/**
 * Returns the longest frame, in milliseconds, while a list scrolls to its end, loads more rows, and scrolls most of
 * the way back. `before` is the number of rows at the start.
 */
export async function longestWhileGrowing(page, before) {
  await slowDown(page)
  const frame = await longestFrame(page, () => scrollThrough(page, 20))
  if ((await page.locator('article').count()) <= before) throw new Error('no page joined the list')
  await page.context().close()
  return frame
}

/**
 * Replaces the drawings of the local service by JPEG images. Real covers are photographs, which a browser draws much
 * faster than these SVG drawings.
 */
export async function showPhotographs(page, width = 600, height = 800) {
  const draw = ([width, height]) => {
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    const context = canvas.getContext('2d')
    for (let spot = 0; spot < 400; spot++) {
      context.fillStyle = `hsl(${Math.random() * 360} 50% 50%)`
      context.fillRect(Math.random() * width, Math.random() * height, 90, 90)
    }
    return canvas.toDataURL('image/jpeg', 0.8).split(',')[1]
  }
  const photograph = await page.evaluate(draw, [width, height])
  const reply = { contentType: 'image/jpeg', body: Buffer.from(photograph, 'base64') }
  await page.route(/\/uploads\/drawn\/|action=post_image/, (route) => route.fulfill(reply))
}
