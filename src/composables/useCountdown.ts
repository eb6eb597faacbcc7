import { useTimeoutFn } from '@vueuse/core'
import { ref } from 'vue'

/** Whole seconds down to 0. Reads the clock, so that a phone that slept does not prolong the wait. */
export function useCountdown() {
  const seconds = ref(0)
  let end = 0

  const { start: wait } = useTimeoutFn(
    () => {
      seconds.value = Math.max(Math.round((end - Date.now()) / 1000), 0)
      if (seconds.value) wait()
    },
    1000,
    { immediate: false },
  )

  function start(from: number) {
    end = Date.now() + from * 1000
    seconds.value = from
    wait()
  }

  return { seconds, start }
}
