import { onLongPress, useEventListener, type MaybeElementRef } from '@vueuse/core'

/**
 * Calls `onHold` when the element is pressed for `delay` ms. Lifting the finger afterwards does not count as a tap.
 * Also blocks the browser's context menu on the element.
 *
 * Give the element the styles `user-select: none` (buttons have it already) and `-webkit-touch-callout: none`.
 * Otherwise a long press also selects text, or opens the menu that iPhones show for links and images.
 */
export function useLongPress(
  element: MaybeElementRef<HTMLElement | null | undefined>,
  delay: number,
  onHold: (event: PointerEvent) => void,
) {
  let isHeld = false

  onLongPress(
    element,
    (event) => {
      isHeld = event.button === 0
      if (isHeld) onHold(event)
    },
    { delay, distanceThreshold: 10 },
  )
  useEventListener(element, 'pointerdown', () => void (isHeld = false))
  useEventListener(element, 'touchend', (event) => isHeld && event.preventDefault())
  useEventListener(element, 'contextmenu', (event) => event.preventDefault())
}
