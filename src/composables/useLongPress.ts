import { onLongPress, useEventListener, type MaybeElementRef } from '@vueuse/core'

/** A finger, or the mouse button, that rests on the element. What follows when it is lifted is no tap. */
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
