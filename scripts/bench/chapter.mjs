/** A chapter of 50,000 characters that arrives in 5,000 pieces, on a phone with a slow processor. */
const phone = { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, hasTouch: true, locale: 'zh-CN' }
const editor = '#chapter-reader-writing-body'

const paragraph =
  '渡口的守灯人每晚点亮一盏不属于任何船的灯。十年后，第一艘船靠岸，船上只有一封写给他的信。\n\n'
const text = paragraph.repeat(Math.ceil(50_000 / paragraph.length)).slice(0, 50_000)
const pieces = Array.from({ length: 5_000 }, (_, i) => ({ content: text.slice(i * 10, i * 10 + 10) }))

async function post(url, body) {
  const reply = await fetch(url, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  })
  if (!reply.ok) throw new Error(`${url}: ${reply.status} ${await reply.text()}`)
  return reply.json()
}

async function openChapter({ browser, app }) {
  const steer = (what, body) => post(`${app.origin}/__service/${what}`, body)
  await steer('reset')
  await steer('set', { path: 'stream.pause', value: 1 })
  await steer('next', {
    file: 'chapter.php',
    action: 'generate_content_stream',
    body: [...pieces, { done: true, content: text }],
  })
  const { data } = await post(`${app.origin}/api/index.php?action=login`, {
    username: '13800000000',
    password: 'quillmere',
  })
  const context = await browser.newContext(phone)
  const page = await context.newPage()
  await page.addInitScript((token) => localStorage.setItem('token', JSON.stringify(token)), data.token)
  await page.goto(`${app.origin}/#/pages/chapter-read/chapter-read?chapterId=1`)
  await page.locator(editor).waitFor()
  const session = await context.newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return { context, page, session }
}

const button = (page, name) => page.getByRole('button', { name, exact: true })

/** From the touch to the next picture, for the slowest of all taps while the text grows. */
async function tapWhileGrowing(page) {
  await button(page, '重新生成').tap()
  for (const name of ['跳过', '确定', '确认生成']) await button(page, name).tap()
  await page.getByText('守灯人').first().waitFor()
  await page.evaluate(() => {
    window.answers = []
    const note = (list) => window.answers.push(...list.getEntries().map((entry) => entry.duration))
    new PerformanceObserver(note).observe({ type: 'event', durationThreshold: 16 })
  })
  // A look for the words on the screen would itself hold up the page.
  const found = page.locator('[aria-label="章节情报已更新"]')
  while (!(await found.isVisible())) {
    await page.touchscreen.tap(200, 400)
    await page.waitForTimeout(150)
  }
  return page.evaluate(() => Math.max(0, ...window.answers))
}

const places = {
  start: (page) => page.keyboard.press('Control+Home'),
  middle: async (page) => {
    await page.locator(editor).evaluate((field) => field.scrollTo(0, field.scrollHeight / 2))
    await page.touchscreen.tap(200, 400)
  },
  end: (page) => page.keyboard.press('Control+End'),
}

/** The longest of all frames while words are typed with an input method, wherever they are typed. */
async function typeInIt(page, session) {
  await button(page, '关闭').last().tap()
  await page.locator(editor).focus()
  const longest = []
  for (const goTo of Object.values(places)) {
    await goTo(page)
    await page.waitForTimeout(1000)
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
    for (const character of '灯火照着迟到的信') {
      for (const text of ['d', 'de', 'den', 'deng']) {
        await session.send('Input.imeSetComposition', {
          text,
          selectionStart: text.length,
          selectionEnd: text.length,
        })
        await page.waitForTimeout(60)
      }
      await page.keyboard.insertText(character)
      await page.waitForTimeout(60)
    }
    longest.push(await page.evaluate(() => (cancelAnimationFrame(window.noting), Math.max(...window.frames))))
  }
  const written = await page.locator(editor).evaluate((field) => field.value ?? field.innerText)
  if (written.split('灯火照着迟到的信').length !== 4) throw new Error('What was typed is not in the chapter')
  return Math.max(...longest)
}

export async function longChapter(bench) {
  const { context, page, session } = await openChapter(bench)
  const tap = await tapWhileGrowing(page)
  const frame = await typeInIt(page, session)
  await context.close()
  return { tap, frame }
}
