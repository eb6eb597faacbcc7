import { ref, shallowRef, type Ref } from 'vue'
import { continentsOverlap, type Continent } from './continents'

interface Gesture {
  pointer: number
  continent: Continent
  isResize: boolean
  x: number
  y: number
  canvas: { width: number; height: number }
  from: Continent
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

  function press(event: PointerEvent, continent: Continent) {
    if (!event.isPrimary || event.button !== 0) return
    const { pointerId: pointer, clientX: x, clientY: y } = event
    const isResize = 'resize' in (event.target as HTMLElement).dataset
    const { width, height } = canvas.value!.getBoundingClientRect()
    wasDragged.value = isResize
    gesture.value = {
      pointer,
      continent,
      isResize,
      x,
      y,
      canvas: { width, height },
      from: { ...continent },
      isMoving: false,
    }
    ;(event.currentTarget as HTMLElement).setPointerCapture(pointer)
  }

  function positionFor({ from, isResize, canvas }: Gesture, left: number, top: number) {
    const dx = (left / canvas.width) * 100
    const dy = (top / canvas.height) * 100
    return isResize
      ? {
          width_pct: Math.max(minSizePct, from.width_pct + dx),
          height_pct: Math.max(minSizePct, from.height_pct + dy),
        }
      : {
          world_x_pct: keepInside(from.world_x_pct + dx, from.width_pct),
          world_y_pct: keepInside(from.world_y_pct + dy, from.height_pct),
        }
  }

  function drag({ pointerId, clientX, clientY }: PointerEvent) {
    const current = gesture.value
    if (current?.pointer !== pointerId) return
    const left = clientX - current.x
    const top = clientY - current.y
    if (!current.isMoving && Math.hypot(left, top) < tapTolerancePx) return
    current.isMoving = wasDragged.value = true

    const { continent } = current
    const before = { ...continent }
    // Continents that already overlap may be dragged, so that the user can separate them.
    const wasFree = !continentsOverlap(continents(), continent.id)
    Object.assign(continent, positionFor(current, left, top))
    if (wasFree && continentsOverlap(continents(), continent.id)) Object.assign(continent, before)
  }

  function release({ pointerId }: PointerEvent) {
    if (gesture.value?.pointer === pointerId) gesture.value = undefined
  }

  return { gesture, wasDragged, press, drag, release }
}
