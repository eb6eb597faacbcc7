import { useEventListener } from '@vueuse/core'
import { shallowRef, type Ref } from 'vue'
import type { LayerPosition } from '@/api/records/comics'
import { isStrayTap } from '@/platform/stray-taps'
import { draggedPosition } from './text-layer'

/** In pixels: a finger that taps does not lie still. */
const slack = 4

/**
 * A finger moves a layer about its page, or resizes it by its corner. Until it lets go, only `dragged` tells where the
 * layer lies: nothing else on the page has to be drawn anew.
 */
export function useLayerDrag(
  layer: Ref<HTMLElement | null>,
  {
    corner,
    position,
    drop,
    tap,
  }: {
    corner: string
    position: () => LayerPosition
    drop: (position: LayerPosition) => void
    tap: () => void
  },
) {
  const dragged = shallowRef<LayerPosition>()
  let drag: { event: PointerEvent; mode: 'move' | 'resize'; from: LayerPosition; page: DOMRect } | undefined
  let hasMoved = false
  const isDragging = ({ pointerId }: PointerEvent) => drag?.event.pointerId === pointerId

  function press(event: PointerEvent) {
    event.stopPropagation()
    if (drag || event.button !== 0) return
    layer.value!.setPointerCapture(event.pointerId)
    const mode = (event.target as Element).closest(corner) ? 'resize' : 'move'
    drag = { event, mode, from: position(), page: layer.value!.parentElement!.getBoundingClientRect() }
    hasMoved = false
  }

  function follow(event: PointerEvent) {
    if (!drag || !isDragging(event)) return
    const across = event.clientX - drag.event.clientX
    const down = event.clientY - drag.event.clientY
    hasMoved ||= Math.hypot(across, down) > slack
    if (!hasMoved) return
    const { width, height } = drag.page
    dragged.value = draggedPosition(drag.from, drag.mode, (across / width) * 100, (down / height) * 100)
  }

  function release(event: PointerEvent) {
    if (!isDragging(event)) return
    const { value } = dragged
    drag = undefined
    if (value) drop(value)
    dragged.value = undefined
  }

  /** Not with its click, which browsers leave out after some taps. */
  const lift = (event: PointerEvent) => void (isDragging(event) && !hasMoved && !isStrayTap() && tap())

  function click(event: MouseEvent) {
    event.stopPropagation()
    const isByKeyboard = !event.detail
    if (isByKeyboard) tap()
  }

  useEventListener(layer, 'pointerdown', press)
  useEventListener(layer, 'pointermove', follow)
  useEventListener(layer, 'pointerup', lift)
  // Comes after every end, also one outside the window or by a call that interrupts.
  useEventListener(layer, 'lostpointercapture', release)
  useEventListener(layer, 'click', click)
  // The page takes what reaches it for an attempt to pull it down.
  useEventListener(layer, 'touchmove', (event) => event.stopPropagation(), { passive: true })

  return { dragged }
}
