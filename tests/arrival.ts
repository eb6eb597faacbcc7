import { selectors, type BrowserContext, type Page } from '@playwright/test'

/**
 * Pages, sheets and questions are shielded from taps on their way in and out, and a long text has no end before it is
 * laid out. This brings them home within a frame or two, as if time had passed, and returns one that is still under way.
 */
function bringHome() {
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

/** Tells one asker at a time: of two that wait at once, Playwright forgets the first. */
function tellOne(find: typeof bringHome) {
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
const content = `(${tellOne})(${bringHome})`
const ready = selectors.register('underway', { content }, { contentScript: true })

async function waitForArrivals(page: Page) {
  await ready
  const arrival = async () => {
    for (const frame of page.frames()) await frame.waitForFunction(`!(${bringHome})()`)
  }
  for (const place of [page, page.frameLocator('iframe[title=创作社区]:visible')])
    await page.addLocatorHandler(place.locator('underway='), arrival, { noWaitAfter: true })
}

/** Whatever a scene does or expects waits for what is under way, on every page that it opens. */
export const followArrivals = async (context: BrowserContext) => {
  context.on('page', waitForArrivals)
  // Users take their time between two taps, unless it is a double tap: no machine is too slow for either.
  await context.addInitScript(() => {
    // The app and its frames go by one clock.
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

/** A busy machine may look for a short notice when it has gone: it stays for more frames, or until the next one. */
export const keepNotices = (context: BrowserContext) =>
  context.addInitScript(() => {
    const { insertBefore, removeChild } = Node.prototype
    // A scene may set the clock of its page.
    const { requestAnimationFrame, setTimeout } = window
    const isNotice = (node: Node): node is Element =>
      node instanceof Element && node.matches('#__qlmr_global_toast__, .host__layer--open')
    let gone: Element | undefined
    Node.prototype.removeChild = function <T extends Node>(node: T) {
      if (!isNotice(node)) return removeChild.call(this, node) as T
      gone = node
      // A page that hardly gets to draw has as many of them to show it.
      let frames = 120
      const fade = () => (frames-- ? requestAnimationFrame(fade) : node.remove())
      fade()
      setTimeout(() => node.remove(), 10_000)
      return node
    }
    Node.prototype.insertBefore = function <T extends Node>(node: T, next: Node | null) {
      if (isNotice(node)) gone?.remove()
      return insertBefore.call(this, node, next) as T
    }
  })

/** For double taps: the second one comes as late as it may, however busy the machine is. */
export const freezeAnimations = (page: Page) =>
  page.addInitScript(() =>
    document.addEventListener('animationstart', ({ target }) =>
      (target as Element).getAnimations({ subtree: true }).forEach((animation) => {
        animation.pause()
        animation.currentTime = 300
      }),
    ),
  )
