import { ref } from 'vue'
import { numberOrZero } from '@/api/replies'
import { getStorage, setStorage } from '@/platform/storage'

const [minFontSize, maxFontSize] = [14, 25]

/** The reader's font size and night mode. They also apply to the next manuscripts, until the community is closed. */
export const fontSize = ref(17)
export const isNight = ref(false)
export const changeFontSize = (step: number) =>
  void (fontSize.value = Math.min(Math.max(fontSize.value + step, minFontSize), maxFontSize))

const keyOf = (id: unknown) => `writing-manuscript-position:${id}`
/** The scroll position at which the reader stopped, in pixels. */
export const readingPosition = (id: unknown) => numberOrZero(getStorage(keyOf(id)))
export function storePosition(id: unknown, top: number) {
  try {
    setStorage(keyOf(id), Math.round(top))
  } catch {
    // If the device is full, the position cannot be stored. The reader then has to scroll to it the next time.
  }
}
