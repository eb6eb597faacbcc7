import { useIntervalFn } from '@vueuse/core'
import { computed, ref, toValue, type MaybeRefOrGetter } from 'vue'

/** One of several after the other, and from the first again. */
export function useTurns<T>(items: MaybeRefOrGetter<readonly T[]>, every: number) {
  const turn = ref(0)
  useIntervalFn(() => (turn.value = (turn.value + 1) % toValue(items).length), every)
  return computed(() => toValue(items)[turn.value])
}
