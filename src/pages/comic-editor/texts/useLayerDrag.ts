import { useEventListener } from '@vueuse/core'
import { shallowRef, type Ref } from 'vue'
import type { LayerPosition } from '@/api/records/comics'
import { isStrayTap } from '@/platform/stray-taps'
import { draggedPosition } from './text-layer'

/** A touch that moves less than this counts as a tap. */
const tapTolerancePx = 4

/**
 * Lets the user drag a layer (a text or speech bubble) over its comic page, or resize it by its corner. During the
 * drag only `dragPosition` changes, so that the rest of the page is not re-rendered.
 */
export function useLayerDrag(
  layerElement: Ref<HTMLElement | null>,
  {
    cornerSelector,
    position,
    onDrop,
    onTap,
  }: {
    cornerSelector: string
    position: () => LayerPosition
    onDrop: (position: LayerPosition) => void
    onTap: () => void
  },
) {
  const dragPosition = shallowRef<LayerPosition>()
  let drag: { event: PointerEvent; mode: 'move' | 'resize'; from: LayerPosition; page: DOMRect } | undefined
  let hasMoved = false
  const isDragging = ({ pointerId }: PointerEvent) => drag?.event.pointerId === pointerId

  function press(event: PointerEvent) {
    event.stopPropagation()
    if (drag || event.button !== 0) return
    layerElement.value!.setPointerCapture(event.pointerId)
    const mode = (event.target as Element).closest(cornerSelector) ? 'resize' : 'move'
    drag = { event, mode, from: position(), page: layerElement.value!.parentElement!.getBoundingClientRect() }
    hasMoved = false
  }

  function follow(event: PointerEvent) {
    if (!drag || !isDragging(event)) return
    const movedXPx = event.clientX - drag.event.clientX
    const movedYPx = event.clientY - drag.event.clientY
    hasMoved ||= Math.hypot(movedXPx, movedYPx) > tapTolerancePx
    if (!hasMoved) return
    const { width, height } = drag.page
    dragPosition.value = draggedPosition(
      drag.from,
      drag.mode,
      (movedXPx / width) * 100,
      (movedYPx / height) * 100,
    )
  }

  function release(event: PointerEvent) {
    if (!isDragging(event)) return
    const { value } = dragPosition
    drag = undefined
    if (value) onDrop(value)
    dragPosition.value = undefined
  }

  /** Taps are recognised on `pointerup`, because browsers leave out the `click` after some taps. */
  function tapIfNotMoved(event: PointerEvent) {
    if (isDragging(event) && !hasMoved && !isStrayTap()) onTap()
  }

  function click(event: MouseEvent) {
    event.stopPropagation()
    const isByKeyboard = !event.detail
    if (isByKeyboard) onTap()
  }

  useEventListener(layerElement, 'pointerdown', press)
  useEventListener(layerElement, 'pointermove', follow)
  useEventListener(layerElement, 'pointerup', tapIfNotMoved)
  // Fires at the end of every drag, even if it ends outside the window or is interrupted by a phone call.
  useEventListener(layerElement, 'lostpointercapture', release)
  useEventListener(layerElement, 'click', click)
  // Hides the drag from the page, which would treat it as an attempt to scroll.
  useEventListener(layerElement, 'touchmove', (event) => event.stopPropagation(), { passive: true })

  return { dragPosition }
}
