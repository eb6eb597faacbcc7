import { ref, watch } from 'vue'

/** Whether a row's picture has failed to load. A row that comes again gets another chance. */
export function useBroken(row: () => object) {
  const broken = ref(false)
  watch(row, () => (broken.value = false))
  return broken
}
