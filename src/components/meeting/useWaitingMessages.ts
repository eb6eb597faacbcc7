import { useIntervalFn } from '@vueuse/core'
import { computed, ref, shallowRef } from 'vue'
import type { Speaker } from './speaker'

/**
 * A message that is shown while the AI is working. If it has a `speaker`, the portrait of this character is shown
 * too.
 */
export interface WaitingLine {
  text: string
  speaker?: Speaker
}

function shuffle<T>(items: readonly T[]) {
  const mixed = [...items]
  for (let last = mixed.length - 1; last > 0; last--) {
    const index = Math.floor(Math.random() * (last + 1))
    ;[mixed[last], mixed[index]] = [mixed[index], mixed[last]]
  }
  return mixed
}

/** Entertains the user while the AI is working: picks up to `maxCount` messages at random and shows them in turn. */
export function useWaitingMessages(maxCount: number, intervalMs = 2500) {
  const chosenMessages = shallowRef<WaitingLine[]>([])
  const index = ref(0)
  const showNext = () => (index.value = (index.value + 1) % (chosenMessages.value.length || 1))
  const { pause, resume } = useIntervalFn(showNext, intervalMs, { immediate: false })

  function start(all: readonly WaitingLine[]) {
    chosenMessages.value = shuffle(all).slice(0, maxCount)
    index.value = 0
    resume()
  }
  function stop() {
    pause()
    chosenMessages.value = []
  }

  return { currentMessage: computed(() => chosenMessages.value[index.value]), start, stop }
}
