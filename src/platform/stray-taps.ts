// Ignores the second tap of a double tap if another element has appeared under the finger since the first one. The
// second tap is also ignored if it would undo the first, as with a like.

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
 * The window that stores the latest taps, by which a double tap is recognized. The app and the community's iframe
 * share it: the first tap of a double tap can open a dialog in the other window, and the second tap then hits this
 * dialog.
 */
const topWindow = (frameElement ? parent : window) as Window & { tapSeries?: TapSeries }

/**
 * Each page has its own back button. If the user taps Back twice, the taps hit two different elements, and only the
 * label shows that both are back buttons.
 */
const isBackButton = (element: Element) => element.matches('[aria-label^=返回]')
const isToggle = (element: Element) => element.closest('[aria-pressed]') !== null

/** Returns the previous quick taps at the same position, or undefined if there were none. */
function findSeries(x: number, y: number, now: number) {
  const series = topWindow.tapSeries
  const isQuickTap =
    series && now - series.lastTapAt < doubleTapMs && Math.hypot(x - series.x, y - series.y) < doubleTapPx
  return isQuickTap ? series : undefined
}

/**
 * Called if the user has tapped quickly at the same position before. Returns true if the tap on `element` was
 * probably not intended: `element` has just appeared under the finger, or it is a button such as a like, where a
 * second tap would undo the first.
 */
function isAccidental({ element: previous, tapCount }: TapSeries, element: Element) {
  // A third quick tap on Back is not part of a double tap: the user wants to go back several pages.
  if (tapCount > 1 && isBackButton(previous) && isBackButton(element)) return false
  // The second tap is intended if the first one hit the same element or the area around it. For example, the user has
  // just missed a small button, or has tapped it while it was disabled.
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
    // Ignore events that a script has created: they repeat a tap that has already been counted here.
    if (!isTrusted) return
    const element = (target as Element).closest(controls) ?? (target as Element)
    // The user can tap in the app and in the community's iframe, and `timeStamp` counts from the opening of each
    // window. Convert it to the time of `topWindow`, so that taps in both can be compared. Do not convert it to a
    // date: the clock of `timeStamp` stops while the phone sleeps, so the date would be wrong.
    const now = timeStamp + topWindow.performance.now() - performance.now()
    const series = findSeries(x, y, now)
    const tapCount = (series?.tapCount ?? 0) + 1
    isIgnored = series !== undefined && isAccidental(series, element)
    // Compare the next tap with the last tap that was not ignored. Example: the first of three taps opens a dialog,
    // and the other two hit this dialog. The third tap must be ignored like the second, although both hit the same
    // element.
    const comparedTap = series && isIgnored ? series : { element, x, y }
    topWindow.tapSeries = { ...comparedTap, lastTapAt: now, tapCount }
  },
  { capture: true, passive: true },
)

// An ignored tap must not select text or open the keyboard in the element that has just appeared under the finger.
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
