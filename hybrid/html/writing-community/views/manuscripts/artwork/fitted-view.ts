import { computed, shallowRef } from 'vue'
import type { View } from '@/composables/usePanPinch'

interface Size {
  width: number
  height: number
}

const atFirst: View = { scale: 1, x: 0, y: 0 }

/** Where a length begins that keeps its ends outside an area, or lies in the middle when it is shorter. */
const keptOutside = (wanted: number, length: number, area: number) =>
  length > area ? Math.min(Math.max(wanted, area - length), 0) : (area - length) / 2

/**
 * How a picture lies in an area into which it was fitted whole. However it is moved, no more of the area stays empty
 * than has to. It rests until its size is known.
 */
export function useFittedView(area: () => Size, picture: () => Size | undefined) {
  const wanted = shallowRef(atFirst)

  function inside({ scale, x, y }: View): View {
    const size = picture()
    const { width, height } = area()
    if (!size || !width || !height) return atFirst
    const fit = Math.min(width / size.width, height / size.height)
    const margin = { x: (width - size.width * fit) / 2, y: (height - size.height * fit) / 2 }
    return {
      scale,
      x: keptOutside(x + margin.x * scale, size.width * fit * scale, width) - margin.x * scale,
      y: keptOutside(y + margin.y * scale, size.height * fit * scale, height) - margin.y * scale,
    }
  }

  return computed({ get: () => inside(wanted.value), set: (view) => void (wanted.value = view) })
}
