import { longestFrame, openPhone, slowDown, steer } from './measure.mjs'

const paragraph =
  '渡口的守灯人每晚点亮一盏不属于任何船的灯。十年后，第一艘船靠岸，船上只有一封写给他的信。\n\n'

const button = (page, name) => page.getByRole('button', { name, exact: true })

/**
 * Opens a chapter or story that the AI is going to rewrite. The local service will stream a new text of `words`
 * characters, ten in each event.
 */
async function openText(bench, { action, words, pieceOf, lastOf, url, editor }) {
  const text = paragraph.repeat(Math.ceil(words / paragraph.length)).slice(0, words)
  const pieces = Array.from({ length: words / 10 }, (_, i) => pieceOf(text.slice(i * 10, i * 10 + 10)))
  await steer(bench.app, 'reset')
  await steer(bench.app, 'set', { path: 'stream.pause', value: 1 })
  await steer(bench.app, 'next', { file: 'chapter.php', action, body: [...pieces, lastOf(text)] })
  const page = await openPhone(bench)
  await page.goto(`${bench.app.origin}/#${url}`)
  await page.locator(editor).waitFor()
  await slowDown(page)
  return page
}

/**
 * Taps the page again and again while the text streams in. Returns the milliseconds from tap to redraw for the
 * slowest tap.
 */
async function tapWhileGrowing(page, { answers, finished }) {
  for (const name of ['重新生成', ...answers]) await button(page, name).tap()
  await page.getByText('守灯人').first().waitFor()
  await page.evaluate(() => {
    window.answers = []
    const note = (list) => window.answers.push(...list.getEntries().map((entry) => entry.duration))
    new PerformanceObserver(note).observe({ type: 'event', durationThreshold: 16 })
  })
  // Searching the page for a visible text would itself slow the page down, so an element is looked up by its label.
  const found = page.locator(`[aria-label="${finished}"]`)
  while (!(await found.isVisible())) {
    await page.touchscreen.tap(200, 400)
    await page.waitForTimeout(150)
  }
  return page.evaluate(() => Math.max(0, ...window.answers))
}

const cursorPositions = {
  start: (page) => page.keyboard.press('Control+Home'),
  middle: async (page, editor) => {
    await page.locator(editor).evaluate((field) => field.scrollTo(0, field.scrollHeight / 2))
    await page.touchscreen.tap(200, 400)
  },
  end: (page) => page.keyboard.press('Control+End'),
}

const typed = '灯火照着迟到的信'

/** Types the text through an input method: latin letters first, which are then replaced by a Chinese character. */
async function typeWords(page, session) {
  for (const character of typed) {
    for (const text of ['d', 'de', 'den', 'deng']) {
      const end = text.length
      await session.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end })
      await page.waitForTimeout(60)
    }
    await page.keyboard.insertText(character)
    await page.waitForTimeout(60)
  }
}

/** Moves the cursor and selects text, so that the toolbar at the bottom of the editor has to change its buttons. */
async function moveCaret(page) {
  for (const key of ['ArrowLeft', 'ArrowUp', 'Shift+ArrowRight', 'ArrowDown'])
    for (let step = 0; step < 4; step++) {
      await page.keyboard.press(key)
      await page.waitForTimeout(60)
    }
}

/**
 * Returns the longest frame, in milliseconds, while the user types at the start, in the middle and at the end of the
 * text.
 */
async function measureTyping(page, { editor, close }) {
  await button(page, close).last().tap()
  await page.locator(editor).focus()
  const session = await page.context().newCDPSession(page)
  // After so much text the browser collects garbage once. Do it now, so that it does not count as a slow frame.
  await session.send('HeapProfiler.collectGarbage')
  const frames = []
  for (const goTo of Object.values(cursorPositions)) {
    await goTo(page, editor)
    await page.waitForTimeout(1000)
    frames.push(await longestFrame(page, () => typeWords(page, session)))
    frames.push(await longestFrame(page, () => moveCaret(page)))
  }
  const written = await page.locator(editor).innerText()
  if (written.split(typed).length !== 4) throw new Error('What was typed is not in the text')
  return Math.max(...frames)
}

async function measureLongText(bench, subject) {
  const page = await openText(bench, subject)
  const tap = await tapWhileGrowing(page, subject)
  const frame = await measureTyping(page, subject)
  await page.context().close()
  return { tap, frame }
}

export const measureLongChapter = (bench) =>
  measureLongText(bench, {
    action: 'generate_content_stream',
    words: 50_000,
    pieceOf: (content) => ({ content }),
    lastOf: (content) => ({ done: true, content }),
    url: '/pages/chapter-read/chapter-read?chapterId=1',
    editor: '#chapter-reader-writing-body',
    answers: ['跳过', '确定', '确认生成'],
    finished: '章节情报已更新',
    close: '关闭',
  })

export const measureLongStory = (bench) =>
  measureLongText(bench, {
    action: 'generate_short_story_stream',
    words: 100_000,
    pieceOf: (chunk) => ({ chunk }),
    lastOf: (formatted_content) => ({ ai_evaluation: '节奏克制', status: 'completed', formatted_content }),
    url: '/pages/short-story/short-story?id=3',
    editor: '#short-story-writing-body',
    answers: ['跳过', '确定生成'],
    finished: '故事创作完成',
    close: '知道了',
  })
