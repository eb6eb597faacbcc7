import { selectors, type BrowserContext, type Page } from '@playwright/test'

/**
 * Runs in the browser. Pages, sheets and dialogs ignore taps while they appear or disappear, so this function ends
 * their animations at once.
 *
 * Returns null if the page is ready for taps. Otherwise returns an element that is not ready: it is still appearing
 * or disappearing, or it is a text field that is still rendering its text.
 */
function finishAnimations() {
  document.dispatchEvent(new Event('scene-acts'))
  const layers = ':is(.van-popup, .van-overlay, .host__layer)'
  const inOrOut = `${layers}:is([class*=-enter-active], [class*=-leave-active])`
  const underWay = document.getAnimations().filter((animation) => {
    const effect = animation.effect as KeyframeEffect
    const shields = effect.getKeyframes().some(({ pointerEvents }) => pointerEvents === 'none')
    return shields || effect.target?.matches(inOrOut)
  })
  const slow = underWay.find(({ effect }) => Number(effect!.getComputedTiming().endTime) > 1000)
  if (slow) throw new Error(`Users would wait for ${slow.effect!.getComputedTiming().endTime} ms`)
  underWay.forEach((animation) => animation.finish())
  const target = (underWay[0]?.effect as KeyframeEffect | undefined)?.target
  return target ?? document.querySelector(`${inOrOut}, [role=textbox][aria-busy=true]`)
}

/**
 * Makes Playwright wait until the page is ready for taps. Before each action of a test, Playwright calls `queryAll`.
 * If this returns an element, Playwright first runs `arrival` (see below), which waits until the page is ready.
 *
 * A test can start two actions at the same time. Then only the first call of `queryAll` returns an element. Otherwise
 * Playwright would run `arrival` twice, and one of the actions would wait forever.
 */
function reportOnce(find: typeof finishAnimations) {
  let isTold = false
  const look = () => (find() ? requestAnimationFrame(look) : (isTold = false))
  return {
    queryAll() {
      const found = isTold ? null : find()
      if (!found) return []
      isTold = true
      look()
      return [found]
    },
  }
}
const content = `(${reportOnce})(${finishAnimations})`
const ready = selectors.register('underway', { content }, { contentScript: true })

async function finishBeforeActions(page: Page) {
  await ready
  const arrival = async () => {
    for (const frame of page.frames())
      await frame.waitForFunction(`!(${finishAnimations})()`).catch((failure) => {
        // The page of this frame was closed meanwhile, for example by Back.
        if (!frame.isDetached()) throw failure
      })
  }
  for (const place of [page, page.frameLocator('iframe[title=创作社区]:visible')])
    await page.addLocatorHandler(place.locator('underway='), arrival, { noWaitAfter: true })
}

/** Ends the animations of pages, sheets and dialogs at once, so that the actions of a test need not wait for them. */
export const speedUpAnimations = async (context: BrowserContext) => {
  context.on('page', finishBeforeActions)
  // Simulates the time between taps, so that it does not depend on the speed of the machine: long between two actions
  // of a test, short within a double tap.
  await context.addInitScript(() => {
    // The window that stores the simulated time. The app and its iframes share it, so that the app can compare the
    // times of taps in all of them.
    const clock = (frameElement ? parent : window) as unknown as Window & { time: number }
    clock.time ??= 0
    document.addEventListener('scene-acts', () => (clock.time += 1000))
    const count = (event: Event) =>
      Object.defineProperty(event, 'timeStamp', {
        value: (clock.time += 100) + performance.now() - clock.performance.now(),
      })
    window.addEventListener('pointerdown', count, true)
  })
}

/**
 * Keeps short messages of the app visible for some more frames, or until the next message. On a busy machine, a test
 * may look for a message after it has disappeared.
 */
export const keepNotices = (context: BrowserContext) =>
  context.addInitScript(() => {
    const { insertBefore, removeChild } = Node.prototype
    // Keep the original functions for the code below, because a test may replace them in `window` to control the
    // time.
    const { requestAnimationFrame, setTimeout } = window
    const isNotice = (node: Node): node is Element =>
      node instanceof Element && node.matches('#__qlmr_global_toast__, .host__layer--open')
    let gone: Element | undefined
    Node.prototype.removeChild = function <T extends Node>(node: T) {
      if (!isNotice(node)) return removeChild.call(this, node) as T
      gone = node
      // Keep the message for 120 frames instead of a fixed time, because a busy machine draws only few frames in a
      // second.
      let frames = 120
      const fade = () => (frames-- ? requestAnimationFrame(fade) : node.remove())
      fade()
      setTimeout(() => node.remove(), 10_000)
      return node
    }
    Node.prototype.insertBefore = function <T extends Node>(node: T, next: Node | null) {
      if (isNotice(node) && gone) {
        if (next === gone) next = gone.nextSibling
        gone.remove()
      }
      return insertBefore.call(this, node, next) as T
    }
  })

/**
 * Stops each animation in the state that it has 300 ms after its start. This is what users see when they make the
 * second tap of a slow double tap. The page stays like this, so a test can make that tap at any time, however busy
 * the machine is.
 */
export const freezeAnimations = (page: Page) =>
  page.addInitScript(() =>
    document.addEventListener('animationstart', ({ target }) =>
      (target as Element).getAnimations({ subtree: true }).forEach((animation) => {
        animation.pause()
        animation.currentTime = 300
      }),
    ),
  )
