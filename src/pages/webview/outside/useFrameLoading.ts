import { useTimeoutFn } from '@vueuse/core'
import { computed, ref, type Ref } from 'vue'
import { framedPagesSendMessages } from '@/platform/system'

const loadTimeLimitMs = 20_000
const replyTimeLimitMs = 1000

/**
 * Whether the iframe contains a page of the app's own origin that has loaded. Error pages of the browser, and pages
 * of other origins, cannot be read.
 */
function hasLoadedPage({ contentWindow }: HTMLIFrameElement) {
  try {
    const { document, performance } = contentWindow!
    const visits = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
    return document.body.hasChildNodes() && !visits.some(({ responseStatus }) => responseStatus >= 500)
  } catch {
    return false
  }
}

/**
 * Finds out whether the web page in an iframe has loaded. Browsers do not report a failure: they show an error page
 * in the iframe, and fire `load` as usual. On phones, the app adds a script to every web page, so there `sendHello` asks
 * this script for a reply.
 */
export function useFrameLoading(
  frame: Readonly<Ref<HTMLIFrameElement | null>>,
  address: URL,
  sendHello: () => void,
) {
  const state = ref<'loading' | 'shown' | 'failed'>('loading')
  const attempt = ref(0)
  let timeLimitMs = loadTimeLimitMs
  const timer = useTimeoutFn(
    () => (state.value = 'failed'),
    () => timeLimitMs,
  )

  function waitFor(time: number) {
    timeLimitMs = time
    timer.start()
  }

  function load() {
    attempt.value++
    state.value = 'loading'
    waitFor(loadTimeLimitMs)
  }

  function finishLoading(hasLoaded: boolean) {
    timer.stop()
    state.value = hasLoaded ? 'shown' : 'failed'
  }

  const isSameOrigin = address.origin === location.origin
  /**
   * True if the app cannot tell whether the page has loaded. The user then gets a button that opens it in the
   * browser.
   */
  const mayBeBlank = ref(!framedPagesSendMessages && !isSameOrigin)

  function checkLoaded() {
    if (framedPagesSendMessages) {
      waitFor(replyTimeLimitMs)
      return sendHello()
    }
    const hasLoaded = hasLoadedPage(frame.value!)
    if (isSameOrigin && state.value !== 'shown') return finishLoading(hasLoaded)
    finishLoading(navigator.onLine)
    mayBeBlank.value = !hasLoaded
  }

  /**
   * On phones, the app adds a script to every web page, which sends a message to the app. While the first page is
   * loading, the iframe stays hidden until this message arrives, so that the user does not see an error page of the
   * browser.
   */
  const isVisible = computed(
    () => state.value === 'shown' || (state.value === 'loading' && !framedPagesSendMessages),
  )

  return {
    state,
    attempt,
    isVisible,
    mayBeBlank,
    load,
    checkLoaded,
    onPageArrived: () => finishLoading(true),
  }
}
