import { useRafFn } from '@vueuse/core'
import { computed, ref, watch, type Ref } from 'vue'

/**
 * Renders new rows of a list over several frames, `perFrame` rows in each, so that scrolling stays smooth while a page of
 * rows arrives. The first `initialCount` rows are rendered together.
 */
export function useRowsByFrame<Row>(rows: Readonly<Ref<Row[]>>, perFrame: number, initialCount = perFrame) {
  const renderedCount = ref(initialCount)
  const areAllRendered = computed(() => renderedCount.value >= rows.value.length)
  const addRows = ({ delta }: { delta: number }) => {
    if (areAllRendered.value) pause()
    // `delta` is 0 in the first frame. No further rows are rendered in that frame, because it is still busy with the
    // rows that have just arrived.
    else if (delta) renderedCount.value += perFrame
  }
  const { pause, resume } = useRafFn(addRows, { immediate: false })
  watch(
    () => rows.value.length,
    (length) => {
      renderedCount.value = Math.max(initialCount, Math.min(renderedCount.value, length))
      resume()
    },
    { immediate: true },
  )
  return { renderedRows: computed(() => rows.value.slice(0, renderedCount.value)), areAllRendered }
}
