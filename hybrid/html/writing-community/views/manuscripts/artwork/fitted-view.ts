import { computed, shallowRef } from 'vue'
import type { View } from '@/composables/usePanPinch'

interface Size {
  width: number
  height: number
}

const initialView: View = { scale: 1, x: 0, y: 0 }

/**
 * Corrects the position of a picture's left or top edge within the area. A picture that is longer than the area
 * always covers it, a shorter one is centred.
 */
const clampStart = (start: number, pictureLength: number, areaLength: number) =>
  pictureLength > areaLength
    ? Math.min(Math.max(start, areaLength - pictureLength), 0)
    : (areaLength - pictureLength) / 2

/**
 * The position and scale of a picture that the user moves and zooms. At scale 1 the whole picture fits into the area.
 * It cannot be moved out of the area, and not at all until its size is known.
 */
export function useFittedView(areaSize: () => Size, pictureSize: () => Size | undefined) {
  const requestedView = shallowRef(initialView)

  function clampView({ scale, x, y }: View): View {
    const size = pictureSize()
    const { width, height } = areaSize()
    if (!size || !width || !height) return initialView
    const fitScale = Math.min(width / size.width, height / size.height)
    const margin = { x: (width - size.width * fitScale) / 2, y: (height - size.height * fitScale) / 2 }
    return {
      scale,
      x: clampStart(x + margin.x * scale, size.width * fitScale * scale, width) - margin.x * scale,
      y: clampStart(y + margin.y * scale, size.height * fitScale * scale, height) - margin.y * scale,
    }
  }

  return computed({
    get: () => clampView(requestedView.value),
    set: (view) => void (requestedView.value = view),
  })
}
