import { useRafFn } from '@vueuse/core'
import { computed, ref, watch, type Ref } from 'vue'

/**
 * Renders new rows of a list over several frames, `perFrame` rows in each, so that scrolling stays smooth while a page of
 * rows arrives. The first `initialCount` rows are rendered together.
 */
export function useRowsByFrame<Row>(rows: Readonly<Ref<Row[]>>, perFrame: number, initialCount = perFrame) {
  const count = ref(initialCount)
  const areAllRendered = computed(() => count.value >= rows.value.length)
  const addRows = ({ delta }: { delta: number }) => {
    if (areAllRendered.value) pause()
    // The first frame adds nothing: it is already busy with the rows that have just arrived.
    else if (delta) count.value += perFrame
  }
  const { pause, resume } = useRafFn(addRows, { immediate: false })
  watch(
    () => rows.value.length,
    (length) => {
      count.value = Math.max(initialCount, Math.min(count.value, length))
      resume()
    },
    { immediate: true },
  )
  return { renderedRows: computed(() => rows.value.slice(0, count.value)), areAllRendered }
}
