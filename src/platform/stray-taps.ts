// Ignores the second tap of a double tap if another element has appeared under the finger since the first one. It is
// also ignored if it would undo the first tap, as with a like.

const controls = 'a, button, input, label, li, select, summary, textarea, [role]'
const doubleTapMs = 300
const doubleTapPx = 24

interface Tap {
  on: Element
  at: number
  x: number
  y: number
  /** Set after an ignored tap: the next quick tap is at least the third one in a row. */
  goesOn?: boolean
}

/** Recognises back buttons by their label, because each page has a back button of its own. */
const isWayBack = (on: Element) => on.matches('[aria-label^=返回]')

/**
 * Stored on the parent window, so that the app and the community's iframe share it: a tap in one can open a dialog in
 * the other.
 */
const taps = (frameElement ? parent : window) as Window & { lastTap?: Tap }
let isStray = false
/**
 * Whether the current tap is to be ignored. Clicks are blocked below, so only code that handles pointer events itself
 * has to check this.
 */
export const isStrayTap = () => isStray

document.addEventListener(
  'pointerdown',
  ({ target, timeStamp, clientX: x, clientY: y, isTrusted }) => {
    // Events that a script has created repeat a tap that is already known.
    if (!isTrusted) return
    const on = (target as Element).closest(controls) ?? (target as Element)
    // The time of the tap by the clock of the parent window, so that taps in both windows can be compared. Converting
    // `timeStamp` to a date would not be exact, because its clock stops while the phone sleeps.
    const at = timeStamp + taps.performance.now() - performance.now()
    const last = taps.lastTap
    const isHurried =
      last !== undefined && at - last.at < doubleTapMs && Math.hypot(x - last.x, y - last.y) < doubleTapPx
    // With three quick taps on back buttons, the user wants to go back several pages. Only the second tap may be part
    // of a double tap.
    const goesOn = isHurried && last.goesOn && isWayBack(last.on) && isWayBack(on)
    // An element inside the one that was tapped first has not just appeared: it may be a button that was still
    // disabled, or that the first tap has missed.
    const isOther = isHurried && !last.on.contains(on)
    isStray = isHurried && !goesOn && (isOther || on.closest('[aria-pressed]') !== null)
    // After an ignored tap, the next one is still compared with the first, so that a third quick tap is ignored as
    // well.
    taps.lastTap = isStray ? { ...last!, at, goesOn: true } : { on, at, x, y, goesOn }
  },
  { capture: true, passive: true },
)

// An ignored tap neither selects text in the new element nor opens the keyboard for a field.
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
    // Clicks by the keyboard or by a script are no taps.
    if (!isStray || !event.isTrusted || !event.detail) return
    event.preventDefault()
    event.stopImmediatePropagation()
  },
  true,
)
