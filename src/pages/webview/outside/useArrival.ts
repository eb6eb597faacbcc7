import { useTimeoutFn } from '@vueuse/core'
import { computed, ref, type Ref } from 'vue'
import { framedPagesSendMessages } from '@/platform/system'

const longestWait = 20_000
const longestAnswer = 1000

/** On the app's own origin a frame can be read, unless the browser has drawn its own failure there. */
function holdsPage({ contentWindow }: HTMLIFrameElement) {
  try {
    const { document, performance } = contentWindow!
    const visits = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
    return document.body.hasChildNodes() && !visits.some(({ responseStatus }) => responseStatus >= 500)
  } catch {
    return false
  }
}

/** Frames never say that their page did not come: they show a grey picture and report that it has loaded. */
export function useArrival(frame: Readonly<Ref<HTMLIFrameElement | null>>, address: URL, greet: () => void) {
  const state = ref<'loading' | 'shown' | 'failed'>('loading')
  const attempt = ref(0)
  let patience = longestWait
  const waiting = useTimeoutFn(
    () => (state.value = 'failed'),
    () => patience,
  )

  function waitFor(time: number) {
    patience = time
    waiting.start()
  }

  function load() {
    attempt.value++
    state.value = 'loading'
    waitFor(longestWait)
  }

  function settle(hasCome: boolean) {
    waiting.stop()
    state.value = hasCome ? 'shown' : 'failed'
  }

  const isSameOrigin = address.origin === location.origin
  /** Only the user sees whether the page has come. */
  const isBlind = ref(!framedPagesSendMessages && !isSameOrigin)

  function onLoaded() {
    if (framedPagesSendMessages) {
      waitFor(longestAnswer)
      return greet()
    }
    const hasCome = holdsPage(frame.value!)
    if (isSameOrigin && state.value !== 'shown') return settle(hasCome)
    settle(navigator.onLine)
    isBlind.value = !hasCome
  }

  /** Where pages answer, nobody needs to see one that may be a failure. */
  const isVisible = computed(
    () => state.value === 'shown' || (state.value === 'loading' && !framedPagesSendMessages),
  )

  return { state, attempt, isVisible, isBlind, load, onLoaded, onAnswer: () => settle(true) }
}
