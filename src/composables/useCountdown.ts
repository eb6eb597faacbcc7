import { useTimeoutFn } from '@vueuse/core'
import { ref } from 'vue'

/** Counts down to 0 in seconds. Uses the clock, so that the countdown goes on while the phone sleeps. */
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
