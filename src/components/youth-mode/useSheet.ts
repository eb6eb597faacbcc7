import { computed, reactive, ref, watch } from 'vue'

/** A sheet comes anew with every opening, and stays until it has slid out. */
export function useSheet(isWanted: () => boolean) {
  const show = computed(isWanted)
  const opening = ref(0)
  const isThere = ref(false)
  watch(
    show,
    (wanted) => {
      if (!wanted) return
      opening.value++
      isThere.value = true
    },
    { immediate: true },
  )
  return reactive({ show, opening, isThere, closed: () => (isThere.value = show.value) })
}
