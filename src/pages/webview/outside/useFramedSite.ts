import { ref, watch, type Ref } from 'vue'
import { framedPagesSendMessages } from '@/platform/system'

/**
 * The origin of the page that the iframe shows now. It changes when the user follows a link, and is empty if the
 * browser does not reveal the new one.
 */
export function useFramedSite(
  frame: Readonly<Ref<HTMLIFrameElement | null>>,
  address: URL,
  sendHello: () => void,
) {
  const siteOrigin = ref(address.origin)
  let isFirst = true
  watch(frame, () => {
    siteOrigin.value = address.origin
    isFirst = true
  })

  function updateSiteOrigin() {
    // Browsers let the app read this document only if it has the same origin as the app. So that is the origin now.
    if (frame.value?.contentDocument) siteOrigin.value = location.origin
    else if (!isFirst && !framedPagesSendMessages) {
      siteOrigin.value = ''
      sendHello()
    }
    isFirst = false
  }

  return { siteOrigin, updateSiteOrigin }
}
