import { ref, shallowRef, type Ref } from 'vue'
import { continentsOverlap, type Continent } from './continents'

interface Gesture {
  pointer: number
  continent: Continent
  resizes: boolean
  x: number
  y: number
  canvas: { width: number; height: number }
  from: Continent
  isUnderWay: boolean
}

const smallest = 8
/** In pixels: a finger that taps does not lie still. */
const slack = 4

const within = (value: number, size: number) => Math.max(0, Math.min(value, 100 - size))

/** Moves and resizes continents; where two would come too close, the last place that was free remains. */
export function useContinentDrag(continents: () => Continent[], canvas: Ref<HTMLElement | null>) {
  const gesture = shallowRef<Gesture>()
  /** The click at the end of a drag opens nothing. */
  const wasDragged = ref(false)

  function press(event: PointerEvent, continent: Continent) {
    if (!event.isPrimary || event.button !== 0) return
    const { pointerId: pointer, clientX: x, clientY: y } = event
    const resizes = 'resize' in (event.target as HTMLElement).dataset
    const { width, height } = canvas.value!.getBoundingClientRect()
    wasDragged.value = resizes
    gesture.value = {
      pointer,
      continent,
      resizes,
      x,
      y,
      canvas: { width, height },
      from: { ...continent },
      isUnderWay: false,
    }
    ;(event.currentTarget as HTMLElement).setPointerCapture(pointer)
  }

  function placeFor({ from, resizes, canvas }: Gesture, left: number, top: number) {
    const dx = (left / canvas.width) * 100
    const dy = (top / canvas.height) * 100
    return resizes
      ? {
          width_pct: Math.max(smallest, from.width_pct + dx),
          height_pct: Math.max(smallest, from.height_pct + dy),
        }
      : {
          world_x_pct: within(from.world_x_pct + dx, from.width_pct),
          world_y_pct: within(from.world_y_pct + dy, from.height_pct),
        }
  }

  function drag({ pointerId, clientX, clientY }: PointerEvent) {
    const current = gesture.value
    if (current?.pointer !== pointerId) return
    const left = clientX - current.x
    const top = clientY - current.y
    if (!current.isUnderWay && Math.hypot(left, top) < slack) return
    current.isUnderWay = wasDragged.value = true

    const { continent } = current
    const before = { ...continent }
    // Two that lie on each other already can be drawn apart.
    const wasFree = !continentsOverlap(continents(), continent.id)
    Object.assign(continent, placeFor(current, left, top))
    if (wasFree && continentsOverlap(continents(), continent.id)) Object.assign(continent, before)
  }

  function release({ pointerId }: PointerEvent) {
    if (gesture.value?.pointer === pointerId) gesture.value = undefined
  }

  return { gesture, wasDragged, press, drag, release }
}
