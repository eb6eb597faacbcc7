import { useIntervalFn } from '@vueuse/core'
import { computed, ref, shallowRef } from 'vue'
import type { Speaker } from './speaker'

/** What is told while the service works, and whose portrait goes with it. */
export interface WaitingMessage {
  text: string
  speaker?: Speaker
}

function shuffle<T>(items: readonly T[]) {
  const mixed = [...items]
  for (let last = mixed.length - 1; last > 0; last--) {
    const place = Math.floor(Math.random() * (last + 1))
    ;[mixed[last], mixed[place]] = [mixed[place], mixed[last]]
  }
  return mixed
}

/** Some of many lines in another order each time, one after the other until something has come. */
export function useWaitingMessages(most: number, every = 2500) {
  const lines = shallowRef<WaitingMessage[]>([])
  const turn = ref(0)
  const next = () => (turn.value = (turn.value + 1) % (lines.value.length || 1))
  const { pause, resume } = useIntervalFn(next, every, { immediate: false })

  function start(all: readonly WaitingMessage[]) {
    lines.value = shuffle(all).slice(0, most)
    turn.value = 0
    resume()
  }
  function stop() {
    pause()
    lines.value = []
  }

  return { line: computed(() => lines.value[turn.value]), start, stop }
}
