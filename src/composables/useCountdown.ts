import { useTimeoutFn } from '@vueuse/core'
import { ref } from 'vue'

/** Counts down to 0 in seconds. Uses the clock, so that the countdown goes on while the phone sleeps. */
export function useCountdown() {
  const secondsLeft = ref(0)
  let endTimeMs = 0

  const { start: wait } = useTimeoutFn(
    () => {
      secondsLeft.value = Math.max(Math.round((endTimeMs - Date.now()) / 1000), 0)
      if (secondsLeft.value) wait()
    },
    1000,
    { immediate: false },
  )

  function start(startSeconds: number) {
    endTimeMs = Date.now() + startSeconds * 1000
    secondsLeft.value = startSeconds
    wait()
  }

  return { secondsLeft, start }
}
