import { useIntervalFn } from '@vueuse/core'
import { computed, readonly, ref } from 'vue'
import { cancelledText } from '@/api/failure-keywords'

/** The progress bar is only an estimate. At each interval it grows by a random amount below `maxStep` percent. */
const paces = { text: { intervalMs: 800, maxStep: 8 }, map: { intervalMs: 1000, maxStep: 5 } }
type Kind = keyof typeof paces

/**
 * Runs the generation of the world's text or map, one at a time, and estimates its progress. `onStart` is called
 * before each generation.
 */
export function useGeneration(onStart = () => {}) {
  const runningKind = ref<Kind>()
  const progress = ref(0)
  const pace = computed(() => paces[runningKind.value ?? 'text'])
  function advanceProgress() {
    if (progress.value < 90) progress.value = Math.floor(progress.value + Math.random() * pace.value.maxStep)
  }
  const { pause: stopProgressCreep, resume: startProgressCreep } = useIntervalFn(
    advanceProgress,
    () => pace.value.intervalMs,
    { immediate: false },
  )

  /** Shows the waiting screen until `make` has finished. */
  async function runWithWaitScreen<T>(kind: Kind, make: () => Promise<T>): Promise<T> {
    if (runningKind.value) throw new Error(cancelledText)
    onStart()
    runningKind.value = kind
    progress.value = 0
    startProgressCreep()
    try {
      return await make()
    } finally {
      stopProgressCreep()
      runningKind.value = undefined
    }
  }

  return { runningKind: readonly(runningKind), progress: readonly(progress), runWithWaitScreen }
}

export type Generation = ReturnType<typeof useGeneration>
