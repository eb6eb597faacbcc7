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
      // The observer reports only once that `end`, the element below the rows, has come near the screen. If `end` is
      // still near after rows were added, more rows are needed. Starting the observer again makes it report this.
      pause()
      resume()
    },
    { rootMargin: '600px' },
  )
  return renderedRows
}
