import { useIntersectionObserver } from '@vueuse/core'
import { computed, ref, toValue, useTemplateRef, type MaybeRefOrGetter } from 'vue'

const stretch = 30

/**
 * Draws a long list a stretch at a time: the next one when the element with the given ref, placed behind the rows,
 * comes near the screen.
 */
export function useGrowingRows<T>(rows: MaybeRefOrGetter<T[]>, endRef: string) {
  const count = ref(stretch)
  const shown = computed(() => toValue(rows).slice(0, count.value))

  const end = useTemplateRef<HTMLElement>(endRef)
  const { pause, resume } = useIntersectionObserver(
    end,
    ([entry]) => {
      if (!entry?.isIntersecting || count.value >= toValue(rows).length) return
      count.value += stretch
      // Watched anew, the end is reported again if it is still in sight.
      pause()
      resume()
    },
    { rootMargin: '600px' },
  )
  return shown
}
