import { useRafFn } from '@vueuse/core'
import { computed, ref, watch, type Ref } from 'vue'

const stretchLength = 3

/** Rows in short stretches, of which one joins the page with each frame: a whole page of rows would hold up a finger. */
export function useStretches<Row>(rows: Readonly<Ref<Row[]>>) {
  const stretches = computed(() =>
    Array.from({ length: Math.ceil(rows.value.length / stretchLength) }, (_, index) =>
      rows.value.slice(index * stretchLength, (index + 1) * stretchLength),
    ),
  )
  const count = ref(1)
  const isComplete = computed(() => count.value >= stretches.value.length)
  const { pause, resume } = useRafFn(() => (isComplete.value ? pause() : count.value++), { immediate: false })
  watch(
    () => stretches.value.length,
    (length) => {
      count.value = Math.max(1, Math.min(count.value, length))
      resume()
    },
  )
  return { stretches: computed(() => stretches.value.slice(0, count.value)), isComplete }
}
