import { useTimeoutFn } from '@vueuse/core'
import { ref } from 'vue'

/**
 * One lock for all buttons of the page: while it is held, a second tap of a double tap does nothing. `onAction` is
 * called for every tap that does something.
 */
export function useClickLock(onAction = () => {}) {
  const time = ref(600)
  const {
    isPending: isLocked,
    start,
    stop: releaseClickLock,
  } = useTimeoutFn(() => {}, time, { immediate: false })

  function holdClickLock(ms = 600) {
    time.value = ms
    start()
  }

  /** False while it is held. */
  function tryClickLock(ms?: number) {
    if (isLocked.value) return false
    holdClickLock(ms)
    onAction()
    return true
  }

  return { isLocked, tryClickLock, holdClickLock, releaseClickLock }
}
