// The second tap of a double tap is meant for what the first one has met. Where something else has come up under the
// finger since, it counts for nothing. Nor does it take back what the first one has switched, such as a like.

const controls = 'a, button, input, label, li, select, summary, textarea, [role]'
const patience = 300
const reach = 24

interface Tap {
  on: EventTarget | null
  at: number
  x: number
  y: number
}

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
    isStray =
      last !== undefined &&
      (on !== last.on || on.closest('[aria-pressed]') !== null) &&
      at - last.at < patience &&
      Math.hypot(x - last.x, y - last.y) < reach
    // Nor do the third one and those that follow as fast.
    taps.lastTap = isStray ? { ...last!, at } : { on, at, x, y }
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
