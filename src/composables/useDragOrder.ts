import { unrefElement, useEventListener, type MaybeElement } from '@vueuse/core'
import { computed, onScopeDispose, shallowRef, useTemplateRef } from 'vue'
import { vibrate } from '@/platform/system'
import { indexAfterDrag } from './reorder'
import { useLongPress } from './useLongPress'

const LONG_PRESS_MS = 450

interface Point {
  x: number
  y: number
}

interface Drag {
  pointer: number
  startPoint: Point
  startIndex: number
  size: DOMRect
  hasMoved: boolean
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
  /** The selector of a drag handle. It needs `touch-action: none`. Without a handle, a long press starts the drag. */
  handle?: string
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
  }: DragOrderOptions<T>,
) {
  const listElement = useTemplateRef<MaybeElement>(listRef)
  const list = computed(() => unrefElement(listElement) as HTMLElement | null | undefined)

  const dragged = shallowRef<T>()
  const finger = shallowRef<Point>({ x: 0, y: 0 })
  /** How far the finger has moved since the drag began, and over how many rows. */
  const offset = shallowRef({ x: 0, y: 0, places: 0 })
  let drag: Drag | undefined

  function lift(event: PointerEvent) {
    const target = event.target as Element
    if (drag || !list.value || event.button !== 0) return
    if (handle && !target.closest(handle)) return
    const startIndex = [...list.value.children].findIndex((child) => child.contains(target))
    const row = rows()[startIndex]
    if (row === undefined || !canMove(row)) return

    // The list captures the pointer, because the row is removed from the document for a moment whenever it moves.
    list.value.setPointerCapture(event.pointerId)
    const startPoint = { x: event.clientX, y: event.clientY }
    const size = list.value.children[startIndex].getBoundingClientRect()
    drag = { pointer: event.pointerId, startPoint, startIndex, size, hasMoved: false }
    finger.value = startPoint
    offset.value = { x: 0, y: 0, places: 0 }
    dragged.value = row
    if (!handle) vibrate()
  }

  function follow({ pointerId, clientX, clientY }: PointerEvent) {
    if (drag?.pointer !== pointerId) return
    drag.hasMoved = true
    const { startPoint, startIndex, size } = drag
    const distance = { x: clientX - startPoint.x, y: clientY - startPoint.y }
    const fromIndex = rows().findIndex((row) => keyOf(row) === keyOf(dragged.value!))
    const toIndex = indexAfterDrag(startIndex, rowsCrossed(distance, size), rows().length)
    if (fromIndex >= 0 && fromIndex !== toIndex) onMove(fromIndex, toIndex)
    finger.value = { x: clientX, y: clientY }
    offset.value = { ...distance, places: toIndex - startIndex }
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
    useLongPress(list, LONG_PRESS_MS, lift)
    // Keeps the page from scrolling while a row is dragged. `touch-action` cannot do this here: the browser reads it
    // when the finger touches the row, and the drag begins only after a long press.
    useEventListener(list, 'touchmove', (event) => drag && event.preventDefault(), { passive: false })
  }

  return { dragged, finger, offset }
}
