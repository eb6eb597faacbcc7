import { ref, shallowReactive, watch } from 'vue'
import { usePage } from '@/platform/page-hooks'

const retryCount = ref(0)
/** Loads all failed images of the app again. Called when a list was reloaded. */
export const retryFailedImages = () => void retryCount.value++
addEventListener('online', () => {
  retryFailedImages()
  // Requests that were sent without a connection may fail only after it is back, so retry once more.
  setTimeout(retryFailedImages, 3000)
})

/**
 * Returns the addresses of images that failed to load. They are loaded again when the user comes back to the page, when
 * a list is reloaded, and when the phone is online again, for example after a tunnel. An address is removed as soon as
 * its image has loaded.
 *
 *     <img v-if="!failedImages.has(src)" :src @error="failedImages.add(src)" />
 */
export function useFailedImages() {
  const { isPageVisible } = usePage()
  const failedImages = shallowReactive(new Set<string>())

  function retry(address: string) {
    const image = new Image()
    image.onload = () => failedImages.delete(address)
    image.src = address
  }
  // A page may call this function hundreds of times, for example for each cover. As long as no image has failed,
  // neither the page's visibility nor `retryCount` is watched, so that the calls cost nothing.
  const retryTrigger = () => failedImages.size > 0 && `${isPageVisible.value && retryCount.value}`
  watch(retryTrigger, (now, before) => {
    if (now && before) failedImages.forEach(retry)
  })

  return failedImages
}
