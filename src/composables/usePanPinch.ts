import { unrefElement, useEventListener, type MaybeElementRef } from '@vueuse/core'
import { computed, readonly, ref, shallowRef, type Ref } from 'vue'

interface Point {
  x: number
  y: number
}

/** Where a layer lies in its area, whose upper left corner is 0, 0, and how large it is drawn. */
export interface View extends Point {
  scale: number
}

interface Pinch {
  /** When it began. */
  distance: number
  scale: number
  /** At the last move. */
  middle: Point
}

export interface PanPinchOptions {
  /** Where the view is kept by somebody who knows more about it, such as how far the layer may go. */
  view?: Ref<View>
  smallest?: number
  largest?: number
  /** What two fingers leave in its place: what lies between them, or the layer's upper left corner. */
  pinchKeeps?: 'middle' | 'corner'
  /** Whether a press belongs to something that lies there: it moves nothing, but a second finger still zooms. */
  leaves?: (place: Point) => boolean
  /** A finger that stays after a pinch moves the layer on. Otherwise it rests until it is put down anew. */
  goesOn?: boolean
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
  {
    view = shallowRef<View>({ scale: 1, x: 0, y: 0 }),
    smallest = 0.05,
    largest = 5,
    pinchKeeps = 'middle',
    leaves = () => false,
    goesOn = false,
  }: PanPinchOptions = {},
) {
  const transform = computed(
    () => `translate(${view.value.x}px, ${view.value.y}px) scale(${view.value.scale})`,
  )

  const fingers = new Map<number, Point>()
  let isPanning = false
  let pinch: Pinch | undefined
  let corner: Point = { x: 0, y: 0 }
  let start: Point = { x: 0, y: 0 }
  let hasMoved = false
  const moving = ref(false)

  /** What lay at one point of the area lies at the other then. */
  function zoom(wanted: number, from: Point, to = from) {
    const { scale: before, x, y } = view.value
    const scale = Math.min(Math.max(wanted, smallest), largest)
    const growth = scale / before
    view.value = { scale, x: to.x - (from.x - x) * growth, y: to.y - (from.y - y) * growth }
  }

  /** Once a gesture: the area stays where it is. */
  function measure() {
    const { left: x, top: y } = unrefElement(area)!.getBoundingClientRect()
    corner = { x, y }
  }
  const placeOf = ({ clientX, clientY }: MouseEvent) => ({ x: clientX - corner.x, y: clientY - corner.y })

  function press(event: PointerEvent) {
    if (event.button !== 0 || fingers.size > 1) return
    if (!fingers.size) measure()
    start = placeOf(event)
    fingers.set(event.pointerId, start)
    const [first, second] = fingers.values()
    isPanning = !second && !leaves(start)
    hasMoved = Boolean(second)
    pinch = second && {
      distance: distance(first, second),
      scale: view.value.scale,
      middle: between(first, second),
    }
  }

  function follow(event: PointerEvent) {
    const last = fingers.get(event.pointerId)
    if (!last) return
    const place = placeOf(event)
    fingers.set(event.pointerId, place)
    hasMoved ||= distance(start, place) > slack
    moving.value = hasMoved
    const { scale, x, y } = view.value
    if (isPanning) view.value = { scale, x: x + place.x - last.x, y: y + place.y - last.y }
    else if (pinch?.distance) spread(pinch)
  }

  function spread(pinch: Pinch) {
    const [first, second] = fingers.values()
    const scale = (pinch.scale * distance(first, second)) / pinch.distance
    const { middle } = pinch
    pinch.middle = between(first, second)
    if (pinchKeeps === 'corner') zoom(scale, view.value)
    else zoom(scale, middle, pinch.middle)
  }

  function release({ pointerId }: PointerEvent) {
    if (!fingers.delete(pointerId)) return
    isPanning = goesOn && fingers.size > 0
    pinch = undefined
    moving.value &&= fingers.size > 0
  }

  function turn(event: WheelEvent) {
    event.preventDefault()
    event.stopPropagation()
    const unit = [1, 16, unrefElement(area)!.clientHeight][event.deltaMode]
    const way = Math.min(Math.max(event.deltaY * unit, -longestTurn), longestTurn)
    measure()
    zoom(view.value.scale * Math.exp(-0.002 * way), placeOf(event))
  }

  function swallowClick(event: MouseEvent) {
    // A click by the keyboard has no drag before it.
    if (hasMoved && event.detail) event.stopPropagation()
  }

  useEventListener(area, 'pointerdown', press)
  useEventListener(area, 'wheel', turn, { passive: false })
  useEventListener(area, 'click', swallowClick, { capture: true })
  // The page takes what reaches it for an attempt to scroll or to pull it down.
  useEventListener(area, 'touchmove', (event) => event.stopPropagation(), { passive: true })
  // What comes up under the finger, or lies beside the area, would keep the end of the drag to itself.
  useEventListener(window, 'pointermove', follow)
  useEventListener(window, ['pointerup', 'pointercancel'], release)

  return {
    view,
    transform,
    /** From the first move of a finger until the last one has left. */
    moving: readonly(moving),
  }
}
