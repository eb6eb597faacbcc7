// The second tap of a double tap is meant for what the first one has met. Where something else has come up under the
// finger since, it counts for nothing. Nor does it take back what the first one has switched, such as a like.

const controls = 'a, button, input, label, li, select, summary, textarea, [role]'
const patience = 300
const reach = 24

interface Tap {
  on: Element
  at: number
  x: number
  y: number
  /** The finger has tapped on since. */
  goesOn?: boolean
}

/** Every page has one of its own. */
const isWayBack = (on: Element) => on.matches('[aria-label^=返回]')

/** The app and the writing community in its frame share it: what comes up may lie in the other window. */
const taps = (frameElement ? parent : window) as Window & { lastTap?: Tap }
let isStray = false
/** For whoever takes a tap without its click. */
export const isStrayTap = () => isStray

document.addEventListener(
  'pointerdown',
  ({ target, timeStamp, clientX: x, clientY: y, isTrusted }) => {
    // One that is handed on belongs to the same tap.
    if (!isTrusted) return
    const on = (target as Element).closest(controls) ?? (target as Element)
    // By the app's clock: dates would tell two times, since clocks of windows stand still while a phone sleeps.
    const at = timeStamp + taps.performance.now() - performance.now()
    const last = taps.lastTap
    const isHurried =
      last !== undefined && at - last.at < patience && Math.hypot(x - last.x, y - last.y) < reach
    // Two taps may be a double tap; whoever taps on wants to go back further than one page.
    const goesOn = isHurried && last.goesOn && isWayBack(last.on) && isWayBack(on)
    // What lies within the first thing was there: its button was not ready yet, or the finger has just missed it.
    const isOther = isHurried && !last.on.contains(on)
    isStray = isHurried && !goesOn && (isOther || on.closest('[aria-pressed]') !== null)
    // Nor do the third one and those that follow as fast.
    taps.lastTap = isStray ? { ...last!, at, goesOn: true } : { on, at, x, y, goesOn }
  },
  { capture: true, passive: true },
)

// Nor does it choose a word of what has come up, or open the keyboard for a field.
document.addEventListener(
  'mousedown',
  (event) => {
    if (isStray && event.isTrusted) event.preventDefault()
  },
  true,
)

document.addEventListener(
  'click',
  (event) => {
    // Keys and scripts click without a finger.
    if (!isStray || !event.isTrusted || !event.detail) return
    event.preventDefault()
    event.stopImmediatePropagation()
  },
  true,
)
