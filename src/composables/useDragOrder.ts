import { unrefElement, useEventListener, type MaybeElement } from '@vueuse/core'
import { computed, onScopeDispose, shallowRef, useTemplateRef } from 'vue'
import { vibrate } from '@/platform/system'
import { placeAfter } from './moved-row'
import { useLongPress } from './useLongPress'

interface Point {
  x: number
  y: number
}

export interface DragOrderOptions<T> {
  rows: () => readonly T[]
  move: (from: number, to: number) => void
  /** The finger has left the screen. */
  drop: (hasMoved: boolean) => void
  /** How many places a drag over this distance is worth; `size` is that of the dragged row. */
  placesOver: (distance: Point, size: DOMRect) => number
  canMove?: (row: T) => boolean
  /** Finds the dragged row again when the list is loaded anew under the finger. */
  keyOf?: (row: T) => unknown
  /** The part of a row that it is dragged by, at once. It needs `touch-action: none`. */
  handle?: string
  /** Without a handle: milliseconds that a finger rests on a row before the row lifts. Until then it scrolls. */
  hold?: number
}

/** Rows that their user drags to other places. The element with the given ref holds them, a child each. */
export function useDragOrder<T>(
  listRef: string,
  {
    rows,
    move,
    drop,
    placesOver,
    canMove = () => true,
    keyOf = (row) => row,
    handle = '',
    hold = 450,
  }: DragOrderOptions<T>,
) {
  const holder = useTemplateRef<MaybeElement>(listRef)
  const list = computed(() => unrefElement(holder) as HTMLElement | null | undefined)

  const dragged = shallowRef<T>()
  const finger = shallowRef<Point>({ x: 0, y: 0 })
  /** Since the row was lifted: the way of the finger, and the places that the row has changed. */
  const way = shallowRef({ x: 0, y: 0, places: 0 })
  let drag: { pointer: number; from: Point; start: number; size: DOMRect; hasMoved: boolean } | undefined

  function lift(event: PointerEvent) {
    const target = event.target as Element
    if (drag || !list.value || event.button !== 0) return
    if (handle && !target.closest(handle)) return
    const start = [...list.value.children].findIndex((child) => child.contains(target))
    const row = rows()[start]
    if (row === undefined || !canMove(row)) return

    // The list and not the row, which leaves the document for a moment whenever it changes its place.
    list.value.setPointerCapture(event.pointerId)
    const from = { x: event.clientX, y: event.clientY }
    const size = list.value.children[start].getBoundingClientRect()
    drag = { pointer: event.pointerId, from, start, size, hasMoved: false }
    finger.value = from
    way.value = { x: 0, y: 0, places: 0 }
    dragged.value = row
    if (!handle) vibrate()
  }

  function follow({ pointerId, clientX, clientY }: PointerEvent) {
    if (drag?.pointer !== pointerId) return
    drag.hasMoved = true
    const { from, start, size } = drag
    const distance = { x: clientX - from.x, y: clientY - from.y }
    const place = rows().findIndex((row) => keyOf(row) === keyOf(dragged.value!))
    const target = placeAfter(start, placesOver(distance, size), rows().length)
    if (place >= 0 && place !== target) move(place, target)
    finger.value = { x: clientX, y: clientY }
    way.value = { ...distance, places: target - start }
  }

  function release() {
    if (!drag) return
    const { hasMoved } = drag
    drag = undefined
    dragged.value = undefined
    drop(hasMoved)
  }

  useEventListener(list, 'pointermove', follow)
  // Comes after every end, also one outside the window or by a call that interrupts.
  useEventListener(list, 'lostpointercapture', release)
  onScopeDispose(release)

  if (handle) useEventListener(list, 'pointerdown', lift)
  else {
    useLongPress(list, hold, lift)
    // What a touch does is settled when it begins: only this keeps the page still once a row has been lifted.
    useEventListener(list, 'touchmove', (event) => drag && event.preventDefault(), { passive: false })
  }

  return { dragged, finger, way }
}
