import { ref, shallowRef, type Ref } from 'vue'
import { continentsOverlap, type Continent } from './continents'

interface Gesture {
  pointerId: number
  continent: Continent
  isResize: boolean
  startX: number
  startY: number
  canvasSize: { width: number; height: number }
  original: Continent
  isMoving: boolean
}

const minSizePct = 8
/** A finger moves a little during a tap. Movements shorter than this do not drag the continent. */
const tapTolerancePx = 4

const keepInside = (value: number, size: number) => Math.max(0, Math.min(value, 100 - size))

/** Lets the user move and resize continents. A continent stops before it touches another one. */
export function useContinentDrag(continents: () => Continent[], canvas: Ref<HTMLElement | null>) {
  const gesture = shallowRef<Gesture>()
  /** Whether the last gesture was a drag. The browser sends a click at its end, which must not open the continent. */
  const wasDragged = ref(false)

  function startContinentDrag(event: PointerEvent, continent: Continent) {
    if (!event.isPrimary || event.button !== 0) return
    const { pointerId, clientX: startX, clientY: startY } = event
    const isResize = 'resize' in (event.target as HTMLElement).dataset
    const { width, height } = canvas.value!.getBoundingClientRect()
    wasDragged.value = isResize
    gesture.value = {
      pointerId,
      continent,
      isResize,
      startX,
      startY,
      canvasSize: { width, height },
      original: { ...continent },
      isMoving: false,
    }
    ;(event.currentTarget as HTMLElement).setPointerCapture(pointerId)
  }

  function draggedBox({ original, isResize, canvasSize }: Gesture, movedX: number, movedY: number) {
    const dx = (movedX / canvasSize.width) * 100
    const dy = (movedY / canvasSize.height) * 100
    return isResize
      ? {
          width_pct: Math.max(minSizePct, original.width_pct + dx),
          height_pct: Math.max(minSizePct, original.height_pct + dy),
        }
      : {
          world_x_pct: keepInside(original.world_x_pct + dx, original.width_pct),
          world_y_pct: keepInside(original.world_y_pct + dy, original.height_pct),
        }
  }

  function onContinentDrag({ pointerId, clientX, clientY }: PointerEvent) {
    const current = gesture.value
    if (current?.pointerId !== pointerId) return
    const movedX = clientX - current.startX
    const movedY = clientY - current.startY
    if (!current.isMoving && Math.hypot(movedX, movedY) < tapTolerancePx) return
    current.isMoving = wasDragged.value = true

    const { continent } = current
    const before = { ...continent }
    // Continents that already overlap may be dragged, so that the user can separate them.
    const wasFree = !continentsOverlap(continents(), continent.id)
    Object.assign(continent, draggedBox(current, movedX, movedY))
    if (wasFree && continentsOverlap(continents(), continent.id)) Object.assign(continent, before)
  }

  function endContinentDrag({ pointerId }: PointerEvent) {
    if (gesture.value?.pointerId === pointerId) gesture.value = undefined
  }

  return { gesture, wasDragged, startContinentDrag, onContinentDrag, endContinentDrag }
}
