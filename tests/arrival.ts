import { selectors, type BrowserContext, type Page } from '@playwright/test'

/**
 * A page, sheet or question on its way in or out, which the app shields from taps, or a long text whose end is still to
 * come.
 */
function moving() {
  const layers = ':is(.van-popup, .van-overlay, .host__layer)'
  const inOrOut = `${layers}:is([class*=-enter-active], [class*=-leave-active])`
  const coming = document.querySelector(`${inOrOut}, [role=textbox][aria-busy=true]`)
  const effects = document.getAnimations().map(({ effect }) => effect as KeyframeEffect)
  const holdsTaps = (effect: KeyframeEffect) =>
    effect.getKeyframes().some(({ pointerEvents }) => pointerEvents === 'none')
  return coming ?? effects.find(holdsTaps)?.target
}

/** Tells one asker at a time: of two that wait at once, Playwright forgets the first. */
function tellOne(find: typeof moving) {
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
const ready = selectors.register('moving', { content: `(${tellOne})(${moving})` }, { contentScript: true })

async function waitForArrivals(page: Page) {
  await ready
  const arrival = async () => void (await page.waitForFunction(`!(${moving})()`))
  await page.addLocatorHandler(page.locator('moving='), arrival, { noWaitAfter: true })
}

/** Whatever a scene does or expects waits for what is on its way, on every page that it opens. */
export const followArrivals = (context: BrowserContext) => context.on('page', waitForArrivals)
