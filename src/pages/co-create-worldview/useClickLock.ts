import { useTimeoutFn } from '@vueuse/core'
import { ref } from 'vue'

/**
 * A lock that all buttons of the page share: for a moment after a tap, further taps are ignored, so that a double tap
 * does not press a button of the next screen. `onAction` is called for each tap that counts.
 */
export function useClickLock(onAction = () => {}) {
  const lockMs = ref(600)
  const {
    isPending: isLocked,
    start,
    stop: releaseClickLock,
  } = useTimeoutFn(() => {}, lockMs, { immediate: false })

  function holdClickLock(ms = 600) {
    lockMs.value = ms
    start()
  }

  /**
   * Returns false if this tap has to be ignored, because it follows another one too soon. Otherwise further taps are
   * ignored for `ms` milliseconds.
   */
  function tryClickLock(ms?: number) {
    if (isLocked.value) return false
    holdClickLock(ms)
    onAction()
    return true
  }

  return { isLocked, tryClickLock, holdClickLock, releaseClickLock }
}
