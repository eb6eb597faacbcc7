import { computed, reactive, ref, watch } from 'vue'

/**
 * Shows and hides one of the sheets of youth mode. Several open pages contain these sheets, and only the top page
 * shows them.
 *
 * `openCount` can be used as a `key`, so that the fields are empty each time the sheet opens. `isRendered` stays true
 * until the sheet has slid out: call `closed` then. If the user leaves the page, it turns false at once.
 */
export function useSheet(isWanted: () => boolean, isOnTop: () => boolean) {
  const show = computed(() => isOnTop() && isWanted())
  const openCount = ref(0)
  const isRendered = ref(false)
  watch(
    [show, isOnTop],
    ([shown, onTop], [wasShown]) => {
      if (shown && !wasShown) openCount.value++
      isRendered.value = shown || (isRendered.value && onTop)
    },
    { immediate: true },
  )
  return reactive({ show, openCount, isRendered, closed: () => (isRendered.value = show.value) })
}
