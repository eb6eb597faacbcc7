import { unrefElement, useEventListener, type MaybeElementRef } from '@vueuse/core'
import { computed, shallowRef } from 'vue'

interface Point {
  x: number
  y: number
}

/** Where a layer lies in its area, whose upper left corner is 0, 0, and how large it is drawn. */
export interface View extends Point {
  scale: number
}

export interface PanPinchOptions {
  smallest?: number
  largest?: number
  /** What two fingers leave in its place: what lies between them, or the layer's upper left corner. */
  pinchKeeps?: 'middle' | 'corner'
}

/** In pixels: a finger that taps does not lie still. */
const slack = 4
/** Of one turn of the wheel, in pixels. */
const longestTurn = 240

const between = (one: Point, other: Point) => ({ x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 })
const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y)

/**
 * One finger, or the mouse, moves what lies in the area; two fingers, or the wheel, zoom it. A drag ends without a
 * click. The area needs `touch-action: none`, and the layer `transform-origin: 0 0` beside the returned transform.
 */
export function usePanPinch(
  area: MaybeElementRef<HTMLElement | null | undefined>,
  { smallest = 0.05, largest = 5, pinchKeeps = 'middle' }: PanPinchOptions = {},
) {
  const view = shallowRef<View>({ scale: 1, x: 0, y: 0 })
  const transform = computed(
    () => `translate(${view.value.x}px, ${view.value.y}px) scale(${view.value.scale})`,
  )

  const fingers = new Map<number, Point>()
  let isPanning = false
  let pinch: { distance: number; scale: number } | undefined
  let start: Point = { x: 0, y: 0 }
  let hasMoved = false

  function zoom(wanted: number, kept: Point) {
    const { scale: before, x, y } = view.value
    const scale = Math.min(Math.max(wanted, smallest), largest)
    const growth = scale / before
    view.value = { scale, x: kept.x - (kept.x - x) * growth, y: kept.y - (kept.y - y) * growth }
  }

  function inArea({ x, y }: Point) {
    const { left, top } = unrefElement(area)!.getBoundingClientRect()
    return { x: x - left, y: y - top }
  }

  function press({ pointerId, clientX: x, clientY: y, button }: PointerEvent) {
    if (button !== 0) return
    fingers.set(pointerId, { x, y })
    const [first, second, third] = fingers.values()
    isPanning = !second
    pinch = second && !third ? { distance: distance(first, second), scale: view.value.scale } : undefined
    hasMoved = !isPanning
    start = { x, y }
  }

  function follow({ pointerId, clientX: x, clientY: y }: PointerEvent) {
    const last = fingers.get(pointerId)
    if (!last) return
    fingers.set(pointerId, { x, y })
    hasMoved ||= distance(start, { x, y }) > slack
    if (isPanning) {
      view.value = { ...view.value, x: view.value.x + x - last.x, y: view.value.y + y - last.y }
    } else if (pinch?.distance) {
      const [first, second] = fingers.values()
      const kept = pinchKeeps === 'corner' ? view.value : inArea(between(first, second))
      zoom((pinch.scale * distance(first, second)) / pinch.distance, kept)
    }
  }

  /** A finger that stays after a pinch rests until it is put down anew: the layer would jump under it. */
  function release({ pointerId }: PointerEvent) {
    if (!fingers.delete(pointerId)) return
    isPanning = false
    pinch = undefined
  }

  function turn(event: WheelEvent) {
    event.preventDefault()
    const unit = [1, 16, unrefElement(area)!.clientHeight][event.deltaMode]
    const way = Math.min(Math.max(event.deltaY * unit, -longestTurn), longestTurn)
    zoom(view.value.scale * Math.exp(-0.002 * way), inArea({ x: event.clientX, y: event.clientY }))
  }

  function swallowClick(event: MouseEvent) {
    // A click by the keyboard has no drag before it.
    if (hasMoved && event.detail) event.stopPropagation()
  }

  useEventListener(area, 'pointerdown', press)
  useEventListener(area, 'wheel', turn, { passive: false })
  useEventListener(area, 'click', swallowClick, { capture: true })
  // What comes up under the finger, or lies beside the area, would keep the end of the drag to itself.
  useEventListener(window, 'pointermove', follow)
  useEventListener(window, ['pointerup', 'pointercancel'], release)

  return { view, transform }
}
