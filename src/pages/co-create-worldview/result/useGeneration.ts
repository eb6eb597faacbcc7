import { useIntervalFn } from '@vueuse/core'
import { computed, readonly, ref } from 'vue'
import { cancelledText } from '@/api/failure-keywords'

/** Milliseconds between two steps forward, and how far one goes at most. */
const paces = { text: { every: 800, step: 8 }, map: { every: 1000, step: 5 } }
type Kind = keyof typeof paces

/**
 * The service makes the world's text or its map, one at a time; how far it is can only be guessed. `onStart` is called
 * before each.
 */
export function useGeneration(onStart = () => {}) {
  const runningKind = ref<Kind>()
  const progress = ref(0)
  const pace = computed(() => paces[runningKind.value ?? 'text'])
  function creep() {
    if (progress.value < 90) progress.value = Math.floor(progress.value + Math.random() * pace.value.step)
  }
  const { pause, resume } = useIntervalFn(creep, () => pace.value.every, { immediate: false })

  /** The page waits until `make` has ended. */
  async function run<T>(kind: Kind, make: () => Promise<T>): Promise<T> {
    if (runningKind.value) throw new Error(cancelledText)
    onStart()
    runningKind.value = kind
    progress.value = 0
    resume()
    try {
      return await make()
    } finally {
      pause()
      runningKind.value = undefined
    }
  }

  return { runningKind: readonly(runningKind), progress: readonly(progress), run }
}

export type Generation = ReturnType<typeof useGeneration>
