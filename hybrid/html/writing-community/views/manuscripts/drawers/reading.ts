import { ref } from 'vue'
import { numberOrZero } from '@/api/replies'
import { getStorage, setStorage } from '@/platform/storage'

const [smallest, largest] = [14, 25]

/** How its reader likes a text, also in the next reel. */
export const fontSize = ref(17)
export const isNight = ref(false)
export const changeSize = (step: number) =>
  void (fontSize.value = Math.min(Math.max(fontSize.value + step, smallest), largest))

const keyOf = (id: unknown) => `writing-manuscript-position:${id}`
/** In pixels from the beginning. */
export const readingPosition = (id: unknown) => numberOrZero(getStorage(keyOf(id)))
export function keepPosition(id: unknown, top: number) {
  try {
    setStorage(keyOf(id), Math.round(top))
  } catch {
    // Without storage every reading begins at the top.
  }
}
