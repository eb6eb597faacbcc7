import { ref, watch, type Ref } from 'vue'
import { framedPagesSendMessages } from '@/platform/system'

/** The origin that a frame shows now, since links lead it anywhere; empty where the browser does not tell which. */
export function useFramedSite(
  frame: Readonly<Ref<HTMLIFrameElement | null>>,
  address: URL,
  greet: () => void,
) {
  const site = ref(address.origin)
  let isFirst = true
  watch(frame, () => {
    site.value = address.origin
    isFirst = true
  })

  function noteLoaded() {
    // Only a page of the app's own origin can be read.
    if (frame.value?.contentDocument) site.value = location.origin
    else if (!isFirst && !framedPagesSendMessages) {
      site.value = ''
      greet()
    }
    isFirst = false
  }

  return { site, noteLoaded }
}
