// Ignores the second tap of a double tap if another element has appeared under the finger since the first one. It is
// also ignored if it would undo the first tap, as with a like.

const controls = 'a, button, input, label, li, select, summary, textarea, [role]'
const doubleTapMs = 300
const doubleTapPx = 24

/** Quick taps at the same position, such as a double tap. */
interface TapSeries {
  /** The element of the last tap that was not ignored. */
  element: Element
  x: number
  y: number
  lastTapAt: number
  tapCount: number
}

/**
 * Stored on the parent window, so that the app and the community's iframe share it: a tap in one can open a dialog in
 * the other.
 */
const topWindow = (frameElement ? parent : window) as Window & { tapSeries?: TapSeries }

/** Recognises back buttons by their label, because each page has a back button of its own. */
const isBackButton = (element: Element) => element.matches('[aria-label^=返回]')
const isToggle = (element: Element) => element.closest('[aria-pressed]') !== null

/** Returns the series to which a tap belongs, or undefined if it is the first tap of a new one. */
function findSeries(x: number, y: number, now: number) {
  const series = topWindow.tapSeries
  const isQuickTap =
    series && now - series.lastTapAt < doubleTapMs && Math.hypot(x - series.x, y - series.y) < doubleTapPx
  return isQuickTap ? series : undefined
}

/** Whether the second or a later quick tap was probably not meant for the element that it hits. */
function isAccidental({ element: previous, tapCount }: TapSeries, element: Element) {
  // Only the second tap may be part of a double tap. With a third one, the user wants to go back several pages.
  if (tapCount > 1 && isBackButton(previous) && isBackButton(element)) return false
  // An element inside the previous one has not just appeared: it may be a button that was still disabled, or that the
  // first tap has missed.
  return isToggle(element) || !previous.contains(element)
}

let isIgnored = false
/**
 * Whether the current tap is to be ignored. Clicks are blocked below, so only code that handles pointer events itself
 * has to check this.
 */
export const isStrayTap = () => isIgnored

document.addEventListener(
  'pointerdown',
  ({ target, timeStamp, clientX: x, clientY: y, isTrusted }) => {
    // Events that a script has created repeat a tap that is already known.
    if (!isTrusted) return
    const element = (target as Element).closest(controls) ?? (target as Element)
    // The time of the tap by the clock of the parent window, so that taps in both windows can be compared. Converting
    // `timeStamp` to a date would not be exact, because its clock stops while the phone sleeps.
    const now = timeStamp + topWindow.performance.now() - performance.now()
    const series = findSeries(x, y, now)
    const tapCount = (series?.tapCount ?? 0) + 1
    isIgnored = series !== undefined && isAccidental(series, element)
    // Taps are compared with the last one that counted, so a third quick tap on a new element is ignored, too.
    const comparedTap = series && isIgnored ? series : { element, x, y }
    topWindow.tapSeries = { ...comparedTap, lastTapAt: now, tapCount }
  },
  { capture: true, passive: true },
)

// An ignored tap neither selects text in the new element nor opens the keyboard for a field.
document.addEventListener(
  'mousedown',
  (event) => {
    if (isIgnored && event.isTrusted) event.preventDefault()
  },
  true,
)

document.addEventListener(
  'click',
  (event) => {
    // Clicks by the keyboard or by a script are no taps.
    if (!isIgnored || !event.isTrusted || !event.detail) return
    event.preventDefault()
    event.stopImmediatePropagation()
  },
  true,
)
