import { useRafFn } from '@vueuse/core'
import { computed, ref, watch, type Ref } from 'vue'

/**
 * Of a list that grows, what is drawn: so many rows more with each frame. A whole page would hold up a finger. The first
 * ones come together, since nobody scrolls yet.
 */
export function useJoiningRows<Row>(rows: Readonly<Ref<Row[]>>, atOnce: number, atFirst = atOnce) {
  const count = ref(atFirst)
  const isComplete = computed(() => count.value >= rows.value.length)
  const joinSome = ({ delta }: { delta: number }) => {
    if (isComplete.value) pause()
    // The frame in which a page arrives has enough to do.
    else if (delta) count.value += atOnce
  }
  const { pause, resume } = useRafFn(joinSome, { immediate: false })
  watch(
    () => rows.value.length,
    (length) => {
      count.value = Math.max(atFirst, Math.min(count.value, length))
      resume()
    },
    { immediate: true },
  )
  return { drawn: computed(() => rows.value.slice(0, count.value)), isComplete }
}
