import { useIntersectionObserver } from '@vueuse/core'
import { computed, ref, toValue, useTemplateRef, watch, type MaybeRefOrGetter } from 'vue'

const stretch = 30

/**
 * Draws a long list a stretch at a time: the next one when the element with the given ref, placed behind the rows,
 * comes near the screen. Starts over when what `order` gives has changed.
 */
export function useGrowingRows<T>(
  rows: MaybeRefOrGetter<T[]>,
  endRef: string,
  order: () => unknown = () => 0,
) {
  const count = ref(stretch)
  const shown = computed(() => toValue(rows).slice(0, count.value))
  const hasMore = computed(() => count.value < toValue(rows).length)
  watch(order, () => (count.value = stretch))

  const end = useTemplateRef<HTMLElement>(endRef)
  const { pause, resume } = useIntersectionObserver(
    end,
    ([entry]) => {
      if (!entry?.isIntersecting || !hasMore.value) return
      count.value += stretch
      // Watched anew, the end is reported again if it is still in sight.
      pause()
      resume()
    },
    { rootMargin: '600px' },
  )
  return { shown, hasMore }
}
