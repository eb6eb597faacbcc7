import { unrefElement, useEventListener, type MaybeElement } from '@vueuse/core'
import { computed, onScopeDispose, shallowRef, useTemplateRef } from 'vue'
import { vibrate } from '@/platform/system'
import { indexAfterDrag } from './reorder'
import { useLongPress } from './useLongPress'

interface Point {
  x: number
  y: number
}

export interface DragOrderOptions<T> {
  rows: () => readonly T[]
  /** Called while the row is being dragged, each time it crosses another one. */
  onMove: (from: number, to: number) => void
  onDrop: (hasMoved: boolean) => void
  /** Returns how many rows a drag over `distance` has crossed. `size` is the size of the dragged row. */
  rowsCrossed: (distance: Point, size: DOMRect) => number
  canMove?: (row: T) => boolean
  /** Identifies the dragged row if the list is reloaded during the drag. */
  keyOf?: (row: T) => unknown
  /** The selector of a drag handle. It needs `touch-action: none`. */
  handle?: string
  /** Without a handle a row can be dragged after a long press of this duration. */
  holdMs?: number
}

/** Lets the user drag rows to reorder them. The element with the ref `listRef` has one child for each row. */
export function useDragOrder<T>(
  listRef: string,
  {
    rows,
    onMove,
    onDrop,
    rowsCrossed,
    canMove = () => true,
    keyOf = (row) => row,
    handle = '',
    holdMs = 450,
  }: DragOrderOptions<T>,
) {
  const listElement = useTemplateRef<MaybeElement>(listRef)
  const list = computed(() => unrefElement(listElement) as HTMLElement | null | undefined)

  const dragged = shallowRef<T>()
  const finger = shallowRef<Point>({ x: 0, y: 0 })
  /** How far the finger has moved since the drag began, and over how many rows. */
  const offset = shallowRef({ x: 0, y: 0, places: 0 })
  let drag: { pointer: number; from: Point; start: number; size: DOMRect; hasMoved: boolean } | undefined

  function lift(event: PointerEvent) {
    const target = event.target as Element
    if (drag || !list.value || event.button !== 0) return
    if (handle && !target.closest(handle)) return
    const start = [...list.value.children].findIndex((child) => child.contains(target))
    const row = rows()[start]
    if (row === undefined || !canMove(row)) return

    // The list captures the pointer, because the row is removed from the document for a moment whenever it moves.
    list.value.setPointerCapture(event.pointerId)
    const from = { x: event.clientX, y: event.clientY }
    const size = list.value.children[start].getBoundingClientRect()
    drag = { pointer: event.pointerId, from, start, size, hasMoved: false }
    finger.value = from
    offset.value = { x: 0, y: 0, places: 0 }
    dragged.value = row
    if (!handle) vibrate()
  }

  function follow({ pointerId, clientX, clientY }: PointerEvent) {
    if (drag?.pointer !== pointerId) return
    drag.hasMoved = true
    const { from, start, size } = drag
    const distance = { x: clientX - from.x, y: clientY - from.y }
    const index = rows().findIndex((row) => keyOf(row) === keyOf(dragged.value!))
    const target = indexAfterDrag(start, rowsCrossed(distance, size), rows().length)
    if (index >= 0 && index !== target) onMove(index, target)
    finger.value = { x: clientX, y: clientY }
    offset.value = { ...distance, places: target - start }
  }

  function release() {
    if (!drag) return
    const { hasMoved } = drag
    drag = undefined
    dragged.value = undefined
    onDrop(hasMoved)
  }

  useEventListener(list, 'pointermove', follow)
  // Unlike `pointerup`, this event also comes if the drag ends outside the window or is interrupted by a phone call.
  useEventListener(list, 'lostpointercapture', release)
  onScopeDispose(release)

  if (handle) useEventListener(list, 'pointerdown', lift)
  else {
    useLongPress(list, holdMs, lift)
    // Keeps the page from scrolling during the drag. `touch-action` is read only when the touch begins.
    useEventListener(list, 'touchmove', (event) => drag && event.preventDefault(), { passive: false })
  }

  return { dragged, finger, offset }
}
