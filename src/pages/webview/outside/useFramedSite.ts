import { ref, watch, type Ref } from 'vue'
import { framedPagesSendMessages } from '@/platform/system'

/**
 * The origin of the page that the iframe shows now. It changes when the user follows a link to another site, and is
 * empty if the browser does not reveal the new origin.
 */
export function useFramedSite(
  frame: Readonly<Ref<HTMLIFrameElement | null>>,
  address: URL,
  sendHello: () => void,
) {
  const siteOrigin = ref(address.origin)
  let isFirstLoad = true
  watch(frame, () => {
    siteOrigin.value = address.origin
    isFirstLoad = true
  })

  function detectSiteOrigin() {
    // Browsers let the app read the page in the iframe only if both have the same origin. So if the page can be read,
    // its origin is that of the app.
    if (frame.value?.contentDocument) siteOrigin.value = location.origin
    else if (!isFirstLoad && !framedPagesSendMessages) {
      siteOrigin.value = ''
      sendHello()
    }
    isFirstLoad = false
  }

  return { siteOrigin, detectSiteOrigin }
}
