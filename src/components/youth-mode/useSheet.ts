import { computed, reactive, ref, watch } from 'vue'

/** A sheet is there anew with every opening, until it has slid out or its page is left. */
export function useSheet(isWanted: () => boolean, isOnTop: () => boolean) {
  const show = computed(() => isOnTop() && isWanted())
  const opening = ref(0)
  const isThere = ref(false)
  watch(
    [show, isOnTop],
    ([shown, onTop], [wasShown]) => {
      if (shown && !wasShown) opening.value++
      isThere.value = shown || (isThere.value && onTop)
    },
    { immediate: true },
  )
  return reactive({ show, opening, isThere, closed: () => (isThere.value = show.value) })
}
