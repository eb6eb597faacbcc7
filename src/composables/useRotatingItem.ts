import { useIntervalFn } from '@vueuse/core'
import { computed, ref, toValue, type MaybeRefOrGetter } from 'vue'

/** Returns one of `items`, and the next one after each interval. After the last item it starts again. */
export function useRotatingItem<T>(items: MaybeRefOrGetter<readonly T[]>, intervalMs: number) {
  const index = ref(0)
  useIntervalFn(() => (index.value = (index.value + 1) % toValue(items).length), intervalMs)
  return computed(() => toValue(items)[index.value])
}
