import { useIntersectionObserver } from '@vueuse/core'
import { computed, ref, toValue, useTemplateRef, type MaybeRefOrGetter } from 'vue'

const rowsPerStep = 30

/**
 * Renders a long list step by step. The next rows are added when the user scrolls near the end of the list: place an
 * element with the ref `endRef` below the rows.
 */
export function useRowsOnScroll<T>(rows: MaybeRefOrGetter<T[]>, endRef: string) {
  const renderedCount = ref(rowsPerStep)
  const renderedRows = computed(() => toValue(rows).slice(0, renderedCount.value))

  const end = useTemplateRef<HTMLElement>(endRef)
  const { pause, resume } = useIntersectionObserver(
    end,
    ([entry]) => {
      if (!entry?.isIntersecting || renderedCount.value >= toValue(rows).length) return
      renderedCount.value += rowsPerStep
      // The observer calls this function once when `end`, the element below the rows, comes near the screen. It does
      // not call again while `end` stays near. Restarting the observer makes it check whether more rows are needed.
      pause()
      resume()
    },
    { rootMargin: '600px' },
  )
  return renderedRows
}
