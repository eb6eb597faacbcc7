import { unrefElement, useEventListener, type MaybeElementRef } from '@vueuse/core'
import { computed, readonly, ref, shallowRef, type Ref } from 'vue'

interface Point {
  x: number
  y: number
}

/**
 * The position of the layer (the element that the user moves and zooms) and its scale. `x` and `y` are the distance
 * in pixels of its upper left corner from that of the area (the element around the layer).
 */
export interface View extends Point {
  scale: number
}

interface Pinch {
  /** The distance between the fingers when the pinch began. */
  startDist: number
  /** The scale when the pinch began. */
  startScale: number
  /** The point between the fingers at their last move. */
  middle: Point
}

export interface PanPinchOptions {
  /**
   * Pass a ref of your own to change the position and the scale from outside, or to limit how far the user can move
   * the layer.
   */
  view?: Ref<View>
  minScale?: number
  maxScale?: number
  /** Returns true if a press at this point must not move the layer, for example because it drags something else. */
  blocksPan?: (point: Point) => boolean
  /** Whether the layer follows the remaining finger when the other one is lifted after a pinch. */
  pansAfterPinch?: boolean
}

/** A press that moves less than this is still a tap. */
const tapTolerancePx = 4
/** Limits the scroll distance of a wheel event, so that a single event cannot zoom too far. */
const maxWheelPx = 240

const middleOf = (one: Point, other: Point) => ({ x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 })
const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y)

/**
 * Lets the user move an element (the layer) within another element (the area) with one finger or the mouse, and zoom
 * it with two fingers or the wheel. No click is sent at the end of a drag.
 *
 * Give the area the style `touch-action: none`. Give the layer the style `transform-origin: 0 0`, and bind its
 * `transform` to the one that this function returns.
 */
export function usePanPinch(
  area: MaybeElementRef<HTMLElement | null | undefined>,
  {
    view = shallowRef<View>({ scale: 1, x: 0, y: 0 }),
    minScale = 0.05,
    maxScale = 5,
    blocksPan = () => false,
    pansAfterPinch = false,
  }: PanPinchOptions = {},
) {
  const transform = computed(
    () => `translate(${view.value.x}px, ${view.value.y}px) scale(${view.value.scale})`,
  )

  const fingers = new Map<number, Point>()
  let panning = false
  let pinch: Pinch | undefined
  /** The area's upper left corner in the window. */
  let areaCorner: Point = { x: 0, y: 0 }
  let pressPoint: Point = { x: 0, y: 0 }
  let hasMoved = false
  const moving = ref(false)

  /**
   * Changes the scale of the layer. `from` and `to` are points of the area around it: the part of the layer that was
   * at `from` is at `to` afterwards.
   */
  function zoom(wantedScale: number, from: Point, to = from) {
    const { scale: oldScale, x, y } = view.value
    const scale = Math.min(Math.max(wantedScale, minScale), maxScale)
    const factor = scale / oldScale
    view.value = { scale, x: to.x - (from.x - x) * factor, y: to.y - (from.y - y) * factor }
  }

  function measureCorner() {
    const { left: x, top: y } = unrefElement(area)!.getBoundingClientRect()
    areaCorner = { x, y }
  }
  const pointOf = ({ clientX, clientY }: MouseEvent) => ({
    x: clientX - areaCorner.x,
    y: clientY - areaCorner.y,
  })

  function press(event: PointerEvent) {
    if (event.button !== 0 || fingers.size > 1) return
    if (!fingers.size) measureCorner()
    pressPoint = pointOf(event)
    fingers.set(event.pointerId, pressPoint)
    const [first, second] = fingers.values()
    panning = !second && !blocksPan(pressPoint)
    hasMoved = Boolean(second)
    pinch = second && {
      startDist: distance(first, second),
      startScale: view.value.scale,
      middle: middleOf(first, second),
    }
  }

  function follow(event: PointerEvent) {
    const lastPoint = fingers.get(event.pointerId)
    if (!lastPoint) return
    const point = pointOf(event)
    fingers.set(event.pointerId, point)
    hasMoved ||= distance(pressPoint, point) > tapTolerancePx
    moving.value = hasMoved
    const { scale, x, y } = view.value
    if (panning) view.value = { scale, x: x + point.x - lastPoint.x, y: y + point.y - lastPoint.y }
    else if (pinch?.startDist) zoomByPinch(pinch)
  }

  function zoomByPinch(pinch: Pinch) {
    const [first, second] = fingers.values()
    const scale = (pinch.startScale * distance(first, second)) / pinch.startDist
    const { middle } = pinch
    pinch.middle = middleOf(first, second)
    zoom(scale, middle, pinch.middle)
  }

  function release({ pointerId }: PointerEvent) {
    if (!fingers.delete(pointerId)) return
    panning = pansAfterPinch && fingers.size > 0
    pinch = undefined
    moving.value &&= fingers.size > 0
  }

  function zoomByWheel(event: WheelEvent) {
    event.preventDefault()
    event.stopPropagation()
    // `deltaMode` tells whether the browser has measured the distance in pixels, lines or pages.
    const unitPx = [1, 16, unrefElement(area)!.clientHeight][event.deltaMode]
    const scrolledPx = Math.min(Math.max(event.deltaY * unitPx, -maxWheelPx), maxWheelPx)
    measureCorner()
    zoom(view.value.scale * Math.exp(-0.002 * scrolledPx), pointOf(event))
  }

  function stopClickAfterDrag(event: MouseEvent) {
    // Clicks by the keyboard, whose `detail` is 0, always get through.
    if (hasMoved && event.detail) event.stopPropagation()
  }

  function keepTouch(event: TouchEvent) {
    // Hides touches in the area from the page around it, which would otherwise scroll or be pulled down.
    event.stopPropagation()
    // Otherwise Chromium ignores the first tap after a quick swipe. It assumes that the swipe has made the page scroll,
    // and that the tap is meant to stop it. Movements that are too small for a drag may belong to a tap, so they are
    // left alone.
    if (moving.value && event.cancelable) event.preventDefault()
  }

  useEventListener(area, 'pointerdown', press)
  useEventListener(area, 'wheel', zoomByWheel, { passive: false })
  useEventListener(area, 'click', stopClickAfterDrag, { capture: true })
  useEventListener(area, 'touchmove', keepTouch, { passive: false })
  // These events are watched on the window, because the finger may be lifted outside the area.
  useEventListener(window, 'pointermove', follow)
  useEventListener(window, ['pointerup', 'pointercancel'], release)

  return {
    view,
    transform,
    moving: readonly(moving),
  }
}
