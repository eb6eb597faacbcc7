import { ref, shallowReactive, watch } from 'vue'
import { usePage } from '@/platform/page-hooks'

const timesLoaded = ref(0)
/** For lists whose rows have come anew. */
export const tryMissingPictures = () => void timesLoaded.value++

/**
 * The addresses of pictures that did not load. Each is asked for again when its page is left or shown, or rows on it
 * come anew, and is missing until it is there: nothing flickers, and who comes back mostly finds it in its place.
 *
 *     <img v-if="!missing.has(src)" :src @error="missing.add(src)" />
 */
export function useMissingPictures() {
  const { shown } = usePage()
  const missing = shallowReactive(new Set<string>())

  function ask(address: string) {
    const picture = new Image()
    picture.onload = () => missing.delete(address)
    picture.src = address
  }
  /** Among hundreds of pictures only the missing ones listen. */
  const moment = () => missing.size > 0 && `${shown.value && timesLoaded.value}`
  watch(moment, (now, before) => void (now && before && missing.forEach(ask)))

  return missing
}
